#pragma once

#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

// The entrance to the trail event: what the player has for it, and the way to its map.
class TrailTopScene : public RZNormalScene {
public:
    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void show();
    void addButtons(engine::Node& logo);
    void addStamina();
    void updateStamina();
    void addPeriod();
    void addCharacter();
    void addStart();
    void addCampaign();

    // One after the other, before the player may do anything.
    void greet();
    void announceEvent();
    void letGo();
    void explainStart();

    // When nothing else is before the player.
    TapAction whenFree(std::function<void()> act);
    void start();
    void offerStamina();
    void enterMap();

    HeldResources m_resources;
    int m_adventurer = 0;
    bool m_isFree = false;
    // Children.
    std::vector<engine::Node*> m_pieces;  // of the stamina
    engine::Node* m_recovery = nullptr;   // what is there while some is missing
    engine::Node* m_start = nullptr;
};
