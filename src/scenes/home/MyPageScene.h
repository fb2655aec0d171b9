#pragma once

#include "resources/HeldResources.h"
#include "scenes/home/MyPageLayer.h"
#include "ui/frame/StaminaEventListener.h"
#include "ui/island/IslandHarvest.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

// Where the player comes to after the login and between all that he does.
class MyPageScene : public RZNormalScene, public StaminaEventListener {
public:
    explicit MyPageScene(ScreenEntries::CREATE_FROM from) : m_from(from) {}

    void initAppearance() override;
    void keyBackClickedForScene() override;
    bool beforeRecoveryCallback() override;
    // The screen is also busy until the characters are there.
    bool isBusy() const override { return !m_isBackKeyEnabled || RZNormalScene::isBusy(); }

    MyPageLayer* getHome() const { return m_home; }

private:
    void showCharacters();
    void greet();
    void leadToWorldMap();
    void arrive();
    void showHomeBonuses();
    void openAlliance();
    void pressed(HomeButton button);
    void enterAlliance();
    void leave(WayOut way);
    void showEditPopup();
    void showEvents();

    const ScreenEntries::CREATE_FROM m_from;
    HeldResources m_resources;
    IslandHarvest m_harvest{
        *this, [] { return ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN); },
        [this](const Collection&) { m_home->updateIsland(); }};
    MyPageLayer* m_home = nullptr;  // a child
};
