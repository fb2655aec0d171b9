/*
 * Builds standings from table rows or from the server's JSON and ranks them. A JSON entry brings
 * one score for each day, which is reduced to the latest day's and the highest. The list asks the
 * master table which direction wins, sorts by it and hands out ranks. rankOf() applies the same
 * rule to a score that is not in the list.
 */
#include "db/models/user/FellowRank.h"

#include <algorithm>
#include <cstdlib>
#include <set>

#include "db/master/MstFellowRank.h"
#include "db/models/Rows.h"
#include "db/user/UserFellowRank.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"

using lussetBase::util::LTDateTime;
using masterdb9::MstFellowRank;
using rizud::alt_json::ValueMediator;

// From a text of eight digits.
static int64_t readDate(const char* text) {
    // 20010203 splits into 2001, 2 and 3.
    const int date = std::atoi(text);
    return LTDateTime(date / 10000, date / 100 % 100, date % 100, 0, 0, 0).timeStamp();
}

FellowRank::FellowRank(const korveldb::UserFellowRank& row)
    : id(row.serverId),
      userId(row.userId),
      fellowRankId(row.fellowRankId),
      lastFellowRankScoreId(row.lastFellowRankScoreId),
      score(row.score),
      latestHighScore(row.latestHighScore),
      totalHighScore(row.totalHighScore),
      latestHighScoreDate(row.latestHighScoreDate->timeStamp()) {}

FellowRank FellowRank::parseJson(yajl_val entry) {
    const ServerObject json(entry);
    FellowRank parsed;
    parsed.id = json.integer("id", -1);
    parsed.userId = json.integer("user_id", -1);
    parsed.fellowRankId = json.integer("fellow_rank_id", -1);
    parsed.lastFellowRankScoreId = json.integer("last_fellow_rank_score_id", -1);
    parsed.score = json.integer("score");
    for (const auto& [day, value] : objectMembers(json.member("daily_scores"))) {
        const int64_t date = readDate(day);
        const int64_t score = ValueMediator::asInteger(value, 0);
        // The days may come in any order: 50 on the 3rd followed by 80 on the 1st leaves 50 as the
        // latest score and 80 as the highest.
        if (date > parsed.latestHighScoreDate) {
            parsed.latestHighScoreDate = date;
            parsed.latestHighScore = score;
        }
        parsed.totalHighScore = std::max(parsed.totalHighScore, score);
    }
    return parsed;
}

int64_t FellowRank::getTodayHighScore(int64_t now) const {
    return UtilityForDateTime::isSameDay(latestHighScoreDate, now) ? latestHighScore : 0;
}

FellowRankList::FellowRankList(int64_t fellowRankId, std::vector<FellowRank> ranks)
    : m_ranks(std::move(ranks)) {
    // Must be set before the sort, whose comparison reads it. Without a master row the higher
    // score wins.
    m_isAscending = findRows<MstFellowRank>(MstFellowRank::ServerId == fellowRankId)
                        .first(&MstFellowRank::ascSort, false);
    std::ranges::sort(m_ranks, [this](const FellowRank& a, const FellowRank& b) {
        // The user id breaks ties, so the order of equal scores does not change between runs.
        return a.score == b.score ? a.userId < b.userId : isBetter(a.score, b.score);
    });
    for (size_t i = 0; i < m_ranks.size(); ++i) {
        // The rank grows by one only where the score changes: 90, 90, 70 get 1, 1, 2.
        m_ranks[i].rank = i ? m_ranks[i - 1].rank + (m_ranks[i].score != m_ranks[i - 1].score) : 1;
    }
}

int FellowRankList::rankOf(int64_t userId, int64_t score) const {
    // The set counts a shared score once, as the ranks do. Against others with 90, 90 and 70, a
    // score of 80 takes rank 2. The player's own entry is left out.
    std::set<int64_t> better;
    for (const FellowRank& other : m_ranks) {
        if (other.userId != userId && isBetter(other.score, score)) {
            better.insert(other.score);
        }
    }
    return static_cast<int>(better.size()) + 1;
}
