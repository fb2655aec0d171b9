#pragma once

#include <string>

#include "db/master/MstMapGameLeague.h"

// The leagues of the board-game events. After an event the best of a league rise and the last ones
// fall; the rates that say how many are texts of a per cent with decimals.
class MstMapGameLeagueModel : public masterdb5::MstMapGameLeague {
public:
    using MstMapGameLeague::MstMapGameLeague;

    // "rankRate" is how far down in the league the player's place is, as the server writes it.
    bool isPromotionRank(int rank, const std::string& rankRate) const;
    bool isRelegationRank(int rank, const std::string& rankRate) const;

    // In hundredths of a per cent; -1 for no number.
    static int convertRateStringToInteger(const std::string& rate);
};
