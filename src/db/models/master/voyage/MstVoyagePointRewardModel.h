/*
 * Reads the rewards for voyage points, either the whole table or the rows with given ids.
 */
#pragma once

#include "db/master/MstVoyagePointReward.h"
#include "db/models/Rows.h"

// What the voyage points of all quests together give.
class MstVoyagePointRewardModel : public masterdb9::MstVoyagePointReward {
public:
    using MstVoyagePointReward::MstVoyagePointReward;

    static std::vector<MstVoyagePointRewardModel> getVoyagePointRewardModels() {
        return findRows<MstVoyagePointRewardModel>().all();
    }
    static std::vector<MstVoyagePointRewardModel> getVoyagePointRewardModels(
        const std::vector<int64_t>& rewardIds) {
        // No order is requested, so callers must not match the results to rewardIds by position.
        return findRows<MstVoyagePointRewardModel>(ServerId.in(rewardIds)).all();
    }
};
