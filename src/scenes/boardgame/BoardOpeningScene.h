#pragma once

#include <functional>

#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

// Opens an event of the board game that is new to the player: its film, who can be won and who
// helps, and whether he has risen since the last one. Then the areas come.
class BoardOpeningScene : public RZNormalScene {
public:
    void initAppearance() override;
    void keyBackClickedForScene() override {}
    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch* touch) override;

private:
    void showFilm();
    void greet();
    void addNames(engine::Node* names) const;
    void addSkipButton();
    void showLeagues();
    void leave();
    // Clears the screen for the next part.
    void beginPart();

    HeldResources m_resources;
    std::function<void()> m_tapped;  // what a tap does now
    engine::Node* m_part = nullptr;  // a child
};
