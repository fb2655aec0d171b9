#pragma once

#include "data/world/CampaignCatch.h"
#include "engine/Node.h"

class CatchSnsCampaignPopupLayer;
class RZMenuItemSprite;
class RZNormalScene;

// A campaign's creature over the island where the ship rests. Whoever taps it has caught it, and
// may have its gift.
class SeaCreature : public engine::Node {
public:
    static SeaCreature* create(RZNormalScene& screen, const MstSnsCampaignPostPositionModel& place);
    bool init(RZNormalScene& screen, const MstSnsCampaignPostPositionModel& place);
    using Node::init;

private:
    void caught();
    void offer();
    void close();
    void take();
    void show(const std::vector<CampaignCatch::Gift>& gifts);

    RZNormalScene* m_screen = nullptr;
    int m_place = 0;
    CatchSnsCampaignPopupLayer* m_popup = nullptr;  // over the screen
};
