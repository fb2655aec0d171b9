#pragma once

#include "resources/HeldResources.h"
#include "scenes/coop/CoopScene.h"

// The entrance of the event for two.
class CoopTopScene : public CoopScene {
public:
    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void load(ASYNC_RESULT result);
    void loadCaptain();
    void show();
    engine::Node* addDeparture();
    void addFestival();
    // Whether nothing keeps the player from a quest.
    bool mayDepart();
    void showHelp();
    void showFriends();

    HeldResources m_resources;
    int m_captainId = 0;
};
