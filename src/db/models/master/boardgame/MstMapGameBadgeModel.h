#pragma once

#include <string>

#include "db/master/MstMapGameBadge.h"

// The badges for places in the ranking of the board game's top league.
class MstMapGameBadgeModel : public masterdb5::MstMapGameBadge {
public:
    using MstMapGameBadge::MstMapGameBadge;

    static constexpr int TOP_LEAGUE = 3;

    // Empty for a place without a badge.
    static std::string getBadgeFileName(int ranking);

    // Anything else counts as the lowest league.
    static int getLeagueType(int leagueNumber) {
        return leagueNumber == 2 || leagueNumber == TOP_LEAGUE ? leagueNumber : 1;
    }
    static bool isTopLeague(int leagueNumber) { return leagueNumber == TOP_LEAGUE; }
};
