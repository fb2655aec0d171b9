#pragma once

#include "db/master/MstMapGameLeagueRankRateRewards.h"
#include "db/models/Rows.h"

// What belonging to the best so many per cent of a league gives.
class MstMapGameLeagueRankRateRewardsModel : public masterdb5::MstMapGameLeagueRankRateRewards {
public:
    using MstMapGameLeagueRankRateRewards::MstMapGameLeagueRankRateRewards;

    static std::vector<MstMapGameLeagueRankRateRewardsModel> getLeagueRankRewards(int leagueId) {
        return findRows<MstMapGameLeagueRankRateRewardsModel>(LeagueId == leagueId).all();
    }
};
