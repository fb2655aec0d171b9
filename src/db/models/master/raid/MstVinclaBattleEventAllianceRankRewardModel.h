/*
 * Lists the rewards for an alliance's place in a raid and tells whether a raid has some.
 */
#pragma once

#include "db/master/MstVinclaBattleEventAllianceRankReward.h"
#include "db/models/Rows.h"

// What an alliance's place in a raid's ranking gives.
class MstVinclaBattleEventAllianceRankRewardModel
    : public masterdb9::MstVinclaBattleEventAllianceRankReward {
public:
    using MstVinclaBattleEventAllianceRankReward::MstVinclaBattleEventAllianceRankReward;

    // Not narrowed to a place: the caller gets the rows of the whole raid.
    static std::vector<MstVinclaBattleEventAllianceRankRewardModel> getRewards(int eventId) {
        return findRows<MstVinclaBattleEventAllianceRankRewardModel>(VinclaBattleEventId == eventId)
            .all();
    }
    // Spares the caller the list when only its existence matters.
    static bool isExist(int eventId) {
        return findRows<MstVinclaBattleEventAllianceRankReward>(VinclaBattleEventId == eventId)
            .isExist();
    }
};
