#pragma once

#include <functional>

#include "data/world/CampaignCatch.h"
#include "engine/Node.h"

class CatchSnsCampaignPopupLayer;
class RZNormalScene;

// Offers the gift of a campaign's creature that was caught.
class CreatureGift : public engine::Node {
public:
    // Tells whether the creature has given it; it ends in any case.
    using Done = std::function<void(bool isTaken)>;
    static void offer(RZNormalScene& screen, int placeId, Done done);

    bool init(RZNormalScene& screen, int placeId, Done done);
    using Node::init;

private:
    void take();
    void show(ASYNC_RESULT result, const std::vector<CampaignCatch::Gift>& gifts);
    void close();
    void tellRest();
    void end();

    RZNormalScene* m_screen = nullptr;
    int m_place = 0;
    Done m_done;
    bool m_isTaken = false;
    bool m_hasJewels = false;                       // the first gift
    std::vector<CampaignCatch::Gift> m_rest;        // behind the first one
    CatchSnsCampaignPopupLayer* m_popup = nullptr;  // over the screen
};
