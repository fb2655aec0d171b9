/*
 * Lists the rewards of a run mini-game event, for the whole event or for one rank, and tells
 * whether the event has some.
 */
#pragma once

#include "db/master/MstRunGameEventRankReward.h"
#include "db/models/Rows.h"

// What the ranks of the run mini-game give.
class MstRunGameEventRankRewardModel : public masterdb9::MstRunGameEventRankReward {
public:
    using MstRunGameEventRankReward::MstRunGameEventRankReward;

    // The rewards of all ranks, for showing them together.
    static std::vector<MstRunGameEventRankRewardModel> getRewards(int64_t eventId) {
        return findRows<MstRunGameEventRankRewardModel>(RunGameEventId == eventId).all();
    }
    // The same rows narrowed to one rank; empty when that rank gives nothing in this event.
    static std::vector<MstRunGameEventRankRewardModel> getRankRewards(int64_t eventId,
                                                                      int64_t rankId) {
        return findRows<MstRunGameEventRankRewardModel>(RunGameEventId == eventId &&
                                                        RunGameRankId == rankId)
            .all();
    }
    // Can be false for a known event, too, if it has no rewards.
    static bool isExist(int64_t eventId) {
        return findRows<MstRunGameEventRankReward>(RunGameEventId == eventId).isExist();
    }
};
