/*
 * Lists the rewards for alliance ranks in a raid and tells whether a raid has some.
 */
#pragma once

#include "db/master/MstVinclaBattleEventAllianceRankRateReward.h"
#include "db/models/Rows.h"

// What an alliance's rank in a raid gives.
class MstVinclaBattleEventAllianceRankRateRewardModel
    : public masterdb9::MstVinclaBattleEventAllianceRankRateReward {
public:
    using MstVinclaBattleEventAllianceRankRateReward::MstVinclaBattleEventAllianceRankRateReward;

    // Returns the rewards of all ranks together, so the caller has to pick those of one rank.
    static std::vector<MstVinclaBattleEventAllianceRankRateRewardModel> getRewards(int eventId) {
        return findRows<MstVinclaBattleEventAllianceRankRateRewardModel>(VinclaBattleEventId ==
                                                                         eventId)
            .all();
    }
    // Answers for the raid as a whole, without building the list.
    static bool isExist(int eventId) {
        return findRows<MstVinclaBattleEventAllianceRankRateReward>(VinclaBattleEventId == eventId)
            .isExist();
    }
};
