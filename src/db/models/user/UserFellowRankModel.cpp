/*
 * Keeps the score rankings in the database and, once read, in memory as one list for each ranking.
 * Saving an entry writes its row and drops the list it belongs to, so the next getFellowRanks
 * builds that list anew. The player's own entry and rank are worked out from these lists with the
 * user id from UserModel. Setting the sync state throws all lists away.
 */
#include "db/models/user/UserFellowRankModel.h"

#include <algorithm>
#include <map>

#include "db/models/AccountCache.h"
#include "db/models/Rows.h"
#include "db/models/user/UserModel.h"
#include "litesql/DataSource.h"

namespace {

struct Rankings final : AccountCache {
    void empty() override {
        state = UserFellowRankModel::SYNC_STATE_NOT_SYNCED;
        lists.clear();
    }

    UserFellowRankModel::SYNC_STATE state = UserFellowRankModel::SYNC_STATE_NOT_SYNCED;
    std::map<int64_t, FellowRankList> lists;
};

Rankings g_rankings;

}  // namespace

UserFellowRankModel::SYNC_STATE UserFellowRankModel::getSyncState() {
    return g_rankings.state;
}

void UserFellowRankModel::setSyncState(SYNC_STATE state) {
    // Has to come first, because empty() also resets the state and would undo the assignment
    // below.
    g_rankings.empty();
    g_rankings.state = state;
}

void UserFellowRankModel::save(const FellowRank& entry) {
    serverId = entry.id;
    userId = entry.userId;
    fellowRankId = entry.fellowRankId;
    lastFellowRankScoreId = entry.lastFellowRankScoreId;
    score = entry.score;
    totalHighScore = entry.totalHighScore;
    latestHighScore = entry.latestHighScore;
    latestHighScoreDate = entry.latestHighScoreDate;
    update();
    // Erased after the row is written, so that a list read from now on includes the new score.
    // Lists of other rankings stay.
    g_rankings.lists.erase(entry.fellowRankId);
}

void UserFellowRankModel::insertFromJson(yajl_val entry) {
    const FellowRank parsed = FellowRank::parseJson(entry);
    // A stored row with the same server id is taken up again and overwritten, rather than joined
    // by a second one.
    litesql::select<UserFellowRankModel>(ServerId == parsed.id).firstOrNew().save(parsed);
}

void UserFellowRankModel::updateOrInsertFromJson(yajl_val entry) {
    const FellowRank parsed = FellowRank::parseJson(entry);
    if (parsed.id != -1) {
        litesql::select<UserFellowRankModel>(ServerId == parsed.id).firstOrNew().save(parsed);
    }
}

// The reference points into the cache. It ends when an entry of this ranking is saved or the sync
// state is set, so callers should not hold it across either.
const FellowRankList& UserFellowRankModel::getFellowRanks(int64_t fellowRankId) {
    const auto known = g_rankings.lists.find(fellowRankId);
    if (known != g_rankings.lists.end()) {
        return known->second;
    }
    std::vector<FellowRank> ranks;
    for (const UserFellowRank& row : findRows<UserFellowRank>(FellowRankId == fellowRankId).all()) {
        ranks.emplace_back(row);
    }
    if (ranks.empty()) {
        // Not kept: the table may only have failed this once.
        static const FellowRankList none;
        return none;
    }
    return g_rankings.lists[fellowRankId] = FellowRankList(fellowRankId, std::move(ranks));
}

std::optional<FellowRank> UserFellowRankModel::getSelfFellowRank(int64_t fellowRankId) {
    const auto& ranks = getFellowRanks(fellowRankId).ranks();
    const int64_t userId = UserModel::getSelf().userId;
    const auto self = std::ranges::find(ranks, userId, &FellowRank::userId);
    // A copy, which stays valid when the cached list is dropped. It is empty when the player is
    // not in the ranking.
    return self == ranks.end() ? std::nullopt : std::optional(*self);
}

int UserFellowRankModel::getSelfRankByScore(int64_t fellowRankId, int64_t score) {
    return getFellowRanks(fellowRankId).rankOf(UserModel::getSelf().userId, score);
}
