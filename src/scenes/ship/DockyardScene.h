#pragma once

#include <memory>

#include "data/ship/ShipRaise.h"
#include "scenes/ship/ShipModFlow.h"
#include "ui/scene/RZNormalScene.h"

class ShipLessons;
class ShipPartsStock;
class ShipRaiseFilm;
class ShipSelectLayer;

// Where the player looks at his ships, raises them for parts, and modifies the highest ones. What
// was paid for before the game ended comes first.
class DockyardScene : public RZNormalScene {
public:
    // For its lessons alone it lies over another screen.
    explicit DockyardScene(bool isForLessons = false);
    ~DockyardScene() override;

    void initAppearance() override;
    void callbackFromPopScene() override;

protected:
    void backButtonPressed() override;

private:
    // ---- the opening ----
    void askForFreeModification();
    void goOn();
    void showHelp();
    void endLesson();

    void buttonPressed();
    void showModHelp(const ShipData& ship);

    // ---- a raise ----
    void raise(const ShipData& ship, int levels);
    void play(const ShipRaise& raise);
    void showRaised();
    void endRaise();
    // All but the ship leaves the screen, and comes back.
    void clearScreen(std::function<void()> then);
    void fillScreen();

    const bool m_isForLessons;
    bool m_isAtNews = false;
    std::unique_ptr<ShipModFlow> m_modifications;
    std::unique_ptr<ShipLessons> m_lessons;
    ShipRaise m_raise;
    bool m_isShown = false;  // what the raise brought
    // Children.
    ShipPartsStock* m_stock = nullptr;
    ShipSelectLayer* m_ships = nullptr;
    engine::Node* m_modHelp = nullptr;
    ShipRaiseFilm* m_film = nullptr;
};
