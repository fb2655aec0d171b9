#pragma once

#include "data/world/CampaignCatch.h"
#include "engine/Node.h"

class RZMenuItemSprite;
class RZNormalScene;
class RZSSPlayer;

// A campaign's creature on a map. Whoever taps it has caught it, and may have its gift.
class NoticeCreature : public engine::Node {
public:
    static NoticeCreature* create(RZNormalScene& screen,
                                  const MstSnsCampaignPostPositionModel& place);
    bool init(RZNormalScene& screen, const MstSnsCampaignPostPositionModel& place);
    using Node::init;

    void update(float dt) override;

private:
    void caught();
    void answered(ASYNC_RESULT result);
    void comeBack();

    RZNormalScene* m_screen = nullptr;
    int m_place = 0;
    RZSSPlayer* m_picture = nullptr;
    RZMenuItemSprite* m_button = nullptr;
};
