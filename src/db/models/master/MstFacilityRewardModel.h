/*
 * Looks up the one row with the number that the server gave it, and gives nothing when no row has
 * it.
 */
#pragma once

#include "db/master/MstFacilityReward.h"
#include "db/models/Rows.h"

// What the island's facilities produce.
class MstFacilityRewardModel : public masterdb9::MstFacilityReward {
public:
    using MstFacilityReward::MstFacilityReward;

    static std::optional<MstFacilityRewardModel> getFacilityRewardModel(int64_t rewardId) {
        return findRows<MstFacilityRewardModel>(ServerId == rewardId).first();
    }
};
