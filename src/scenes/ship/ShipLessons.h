#pragma once

#include <functional>
#include <vector>

#include "data/ship/ShipData.h"

class RZNormalScene;
class ShipPartsStock;
class ShipSelectLayer;
struct LessonStep;

// What the dockyard teaches: how a ship is raised, and why a new one is worth a change. It does the
// real thing, by the dockyard's own buttons.
class ShipLessons {
public:
    struct Events {
        // Asks how the selected ship shall be raised.
        std::function<void()> askToRaise;
        std::function<void()> ended;
    };
    ShipLessons(RZNormalScene& screen, ShipSelectLayer& ships, ShipPartsStock& stock, Events events)
        : m_screen(screen), m_ships(ships), m_stock(stock), m_events(std::move(events)) {}

    // Whether the player has something to learn, and can.
    static bool isDue();
    // Call it before the screen is seen, so that the number of parts only rises.
    void holdPresentBack();
    // False when no lesson is due.
    bool begin();
    // In place of begin(), when a raise goes on that the game's end has broken off.
    void resumeRaise();
    // After each raise, whatever came of it.
    void raiseEnded();

private:
    // ---- raising ----
    void explainShips();
    void explainParts(std::vector<LessonStep> steps);
    void tryRaise(std::vector<LessonStep> steps);
    void confirmRaise();
    void praise();

    // ---- a new ship ----
    void changeShips();
    void explainNewShip();

    LessonStep overInformation(LessonStep step) const;
    LessonStep overStock(LessonStep step) const;

    RZNormalScene& m_screen;
    ShipSelectLayer& m_ships;
    ShipPartsStock& m_stock;
    const Events m_events;
    bool m_isRaising = false;
};
