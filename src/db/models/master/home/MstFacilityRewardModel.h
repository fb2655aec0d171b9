/*
 * Looks up facility rewards by id and numbers their contents, with one kind beyond those that the
 * reward tables share.
 */
#pragma once

#include "db/master/MstFacilityReward.h"
#include "db/models/Rows.h"
#include "db/models/master/home/RewardContentType.h"

// What the island's facilities produce.
class MstFacilityRewardModel : public masterdb9::MstFacilityReward {
public:
    using MstFacilityReward::MstFacilityReward;

    // Has to stay equal to REWARD_CONTENT_OTHERS, since the first extra name given to
    // rewardContentType gets that number.
    enum { CONTENT_TYPE_STAMINA_RECOVER_MEAT = REWARD_CONTENT_OTHERS };

    static int getContentType(std::string_view name) {
        return rewardContentType(name, {"Item::StaminaRecoverMeat"});
    }
    static std::optional<MstFacilityRewardModel> getFacilityRewardModel(int64_t rewardId) {
        return findRows<MstFacilityRewardModel>(ServerId == rewardId).first();
    }
};
