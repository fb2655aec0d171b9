#pragma once

#include <functional>

#include "data/ship/ShipModification.h"
#include "engine/Node.h"
#include "framework/core/Clock.h"

class RZNormalScene;

// Modifies a ship: menu, film, results, and the choice among them. A modification that was
// interrupted comes first.
class ShipModFlow {
public:
    struct Events {
        // The player's parts or coins have changed, or the ship has.
        std::function<void()> changed;
        std::function<void()> ended;
    };
    ShipModFlow(RZNormalScene& screen, Events events)
        : m_screen(screen), m_events(std::move(events)) {}

    void setFree(bool isFree) { m_isFree = isFree; }
    bool isFree() const { return m_isFree; }

    void showMenu(const ShipData& ship);
    void goOn(const ShipModification& kept);

private:
    void modify();
    void answered(ASYNC_RESULT result, const ShipModification& modification, bool isRolledNow);
    void playFilm();
    void showResults();
    void confirm(int result);
    void confirmNone(const std::string& warning, std::function<void()> then);
    void choose(int result, std::function<void()> then);
    void refreshShip();

    RZNormalScene& m_screen;
    const Events m_events;
    ShipData m_ship;
    bool m_isFree = false;
    const int64_t m_openedAt = Clock::wallSeconds();
    ShipModification m_open;
};
