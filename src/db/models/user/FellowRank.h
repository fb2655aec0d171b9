#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <vector>

namespace korveldb {
class UserFellowRank;
}

// One player's standing in a score ranking among friends.
struct FellowRank {
    FellowRank() = default;
    explicit FellowRank(const korveldb::UserFellowRank& row);

    static FellowRank parseJson(yajl_val entry);

    // Only the latest day's score is known, so any other day has none.
    int64_t getTodayHighScore(int64_t now) const;

    int64_t id = -1;
    int64_t userId = -1;
    int64_t fellowRankId = -1;
    int64_t lastFellowRankScoreId = -1;
    int64_t score = 0;
    int64_t latestHighScore = 0;
    int64_t totalHighScore = 0;       // of the best day
    int64_t latestHighScoreDate = 0;  // its first second
    int rank = -1;                    // set by FellowRankList
};

// All standings of one ranking, best first. Equal scores share a rank, and the next one follows it.
class FellowRankList {
public:
    FellowRankList() = default;
    FellowRankList(int64_t fellowRankId, std::vector<FellowRank> ranks);

    const std::vector<FellowRank>& ranks() const { return m_ranks; }
    // Whether the lowest score is the best.
    bool isAscending() const { return m_isAscending; }
    // The rank that a player would take with another score.
    int rankOf(int64_t userId, int64_t score) const;

private:
    bool isBetter(int64_t a, int64_t b) const { return m_isAscending ? a < b : a > b; }

    std::vector<FellowRank> m_ranks;
    bool m_isAscending = false;
};
