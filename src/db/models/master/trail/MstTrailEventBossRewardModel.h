/*
 * Loads boss rewards either for a whole event or for given reward ids; neither sets an order, and
 * an id given twice still yields its row once.
 */
#pragma once

#include "db/master/MstTrailEventBossReward.h"
#include "db/models/Rows.h"

// What defeating the boss of a trail event gives.
class MstTrailEventBossRewardModel : public masterdb8::MstTrailEventBossReward {
public:
    using MstTrailEventBossReward::MstTrailEventBossReward;

    static std::vector<MstTrailEventBossRewardModel> getDefeatRewards(int eventId) {
        return findRows<MstTrailEventBossRewardModel>(TrailEventId == eventId).all();
    }
    static std::vector<MstTrailEventBossRewardModel> getDefeatRewards(
        const std::vector<int64_t>& rewardIds) {
        return findRows<MstTrailEventBossRewardModel>(ServerId.in(rewardIds)).all();
    }
};
