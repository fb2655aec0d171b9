/*
 * Lists the ranking rewards of a raid and tells whether a raid has some.
 */
#pragma once

#include "db/master/MstVinclaBattleEventRankReward.h"
#include "db/models/Rows.h"

// What places in a raid's ranking give.
class MstVinclaBattleEventRankRewardModel : public masterdb9::MstVinclaBattleEventRankReward {
public:
    using MstVinclaBattleEventRankReward::MstVinclaBattleEventRankReward;

    // Holds the rewards of all places; an unknown raid gives an empty list.
    static std::vector<MstVinclaBattleEventRankRewardModel> getRewards(int eventId) {
        return findRows<MstVinclaBattleEventRankRewardModel>(VinclaBattleEventId == eventId).all();
    }
    // True as soon as the raid has one reward row.
    static bool isExist(int eventId) {
        return findRows<MstVinclaBattleEventRankReward>(VinclaBattleEventId == eventId).isExist();
    }
};
