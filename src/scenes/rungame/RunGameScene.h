#pragma once

#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

// The entrance to the run: what the player may still try, and what there is to win.
class RunGameScene : public RZNormalScene {
public:
    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void show();
    void addTime();
    void addStart();
    void addButtons();
    void updateStart();

    // One after the other, before the player may do anything.
    void explain();
    void tellGifts();
    void tellLostRun();
    void letGo();

    TapAction whenFree(std::function<void()> act);
    void start();

    HeldResources m_resources;
    bool m_isGreeted = false;
    bool m_isFree = false;
    engine::Node* m_start = nullptr;  // a child
};
