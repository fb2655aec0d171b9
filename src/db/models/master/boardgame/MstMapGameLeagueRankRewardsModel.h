#pragma once

#include "db/master/MstMapGameLeagueRankRewards.h"
#include "db/models/Rows.h"

// What places in a league's ranking give, the best first.
class MstMapGameLeagueRankRewardsModel : public masterdb5::MstMapGameLeagueRankRewards {
public:
    using MstMapGameLeagueRankRewards::MstMapGameLeagueRankRewards;

    static std::vector<MstMapGameLeagueRankRewardsModel> getLeagueRankRewards(int leagueId) {
        return findRows<MstMapGameLeagueRankRewardsModel>(LeagueId == leagueId)
            .orderBy(RankTop)
            .all();
    }
};
