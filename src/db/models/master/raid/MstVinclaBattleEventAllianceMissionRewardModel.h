/*
 * Lists the rewards of alliance missions for one raid and one type of condition.
 */
#pragma once

#include "db/master/MstVinclaBattleEventAllianceMissionReward.h"
#include "db/models/Rows.h"

// What an alliance's missions in a raid give.
class MstVinclaBattleEventAllianceMissionRewardModel
    : public masterdb9::MstVinclaBattleEventAllianceMissionReward {
public:
    using MstVinclaBattleEventAllianceMissionReward::MstVinclaBattleEventAllianceMissionReward;

    // Both values must match; an empty list means that the raid has no rewards of this type.
    static std::vector<MstVinclaBattleEventAllianceMissionRewardModel> getRewards(
        int64_t eventId, int conditionType) {
        return findRows<MstVinclaBattleEventAllianceMissionRewardModel>(
                   VinclaBattleEventId == eventId && ConditionType == conditionType)
            .all();
    }
};
