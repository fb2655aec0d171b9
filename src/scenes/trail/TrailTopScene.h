#pragma once

#include "resources/HeldResources.h"
#include "ui/scene/EventHome.h"

// The entrance to the trail event: what the player has for it, and the way to its map.
class TrailTopScene : public EventHome {
public:
    void initAppearance() override;

private:
    void giveUp() override;
    void show();
    void addButtons(engine::Node& logo);
    void addStamina();
    void updateStamina();
    void addPeriod();
    void addCharacter();
    void addStart();
    void addCampaign();

    void welcome(const Then& then);
    void announceEvent(const Then& then);
    void letGo() override;
    void explainStart();

    void start();
    void offerStamina();
    void enterMap();

    HeldResources m_resources;
    int m_adventurer = 0;
    // Children.
    std::vector<engine::Node*> m_pieces;  // of the stamina
    engine::Node* m_recovery = nullptr;   // what is there while some is missing
    engine::Node* m_start = nullptr;
};
