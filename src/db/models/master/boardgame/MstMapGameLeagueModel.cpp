/*
 * Decides whether a place in a league means a rise or a fall. Rates are turned from text into
 * whole hundredths of a per cent, so the comparisons need no floating point.
 */
#include "db/models/master/boardgame/MstMapGameLeagueModel.h"

#include <charconv>

namespace {

// 100.00 per cent in hundredths.
constexpr int kAll = 10000;
// Leagues that nobody leaves downwards.
constexpr int kNoRelegation = kAll + 1;

// Players without a rank, and those beyond the ranking, have a negative one.
bool hasPlace(int rank, int rate) {
    return rank >= 0 && rate >= 0;
}

}  // namespace

int MstMapGameLeagueModel::convertRateStringToInteger(const std::string& rate) {
    if (rate.empty()) {
        return -1;
    }
    const size_t point = std::min(rate.find('.'), rate.size());
    std::string digits = rate.substr(0, point);
    std::string decimals = point < rate.size() ? rate.substr(point + 1, 2) : "";
    // Pads to two decimals: "12.5" gives "12" and "50", so 1250. Further decimals were cut, not
    // rounded, so "12.345" gives 1234.
    decimals.resize(2, '0');
    digits += decimals;
    int value = -1;
    const auto end = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return end.ec == std::errc() ? value : -1;
}

bool MstMapGameLeagueModel::isPromotionRank(int rank, const std::string& rankRate) const {
    const int rate = convertRateStringToInteger(rankRate);
    // An empty promotionRankRate converts to -1, which is below the rate of anyone with a place,
    // so nobody rises.
    return hasPlace(rank, rate) && rate <= convertRateStringToInteger(promotionRankRate);
}

bool MstMapGameLeagueModel::isRelegationRank(int rank, const std::string& rankRate) const {
    const int rate = convertRateStringToInteger(rankRate);
    const int falling = convertRateStringToInteger(relegationRankRate);
    // The fall is counted from the bottom: with a relegationRankRate of "20", falling is 2000 and
    // rates from 10000 - 2000 = 8000 on go down.
    return hasPlace(rank, rate) && falling > 0 && falling != kNoRelegation &&
           rate >= kAll - falling;
}
