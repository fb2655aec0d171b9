#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <optional>

#include "db/models/user/FellowRank.h"
#include "db/user/UserFellowRank.h"

// The score rankings of the player and its friends. Each is read once and kept in memory.
class UserFellowRankModel : public korveldb::UserFellowRank {
public:
    using UserFellowRank::UserFellowRank;

    enum SYNC_STATE { SYNC_STATE_NOT_SYNCED = 0, SYNC_STATE_SYNCED = 1 };

    static SYNC_STATE getSyncState();
    static void setSyncState(SYNC_STATE state);

    static void insertFromJson(yajl_val entry);
    // An entry without an id is passed over.
    static void updateOrInsertFromJson(yajl_val entry);

    static const FellowRankList& getFellowRanks(int64_t fellowRankId);
    static std::optional<FellowRank> getSelfFellowRank(int64_t fellowRankId);
    // The rank that the player would take with a score.
    static int getSelfRankByScore(int64_t fellowRankId, int64_t score);

private:
    void save(const FellowRank& entry);
};
