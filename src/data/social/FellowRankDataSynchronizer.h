#pragma once

#include "db/models/user/UserFellowRankModel.h"
#include "net/http/ServerCall.h"

// Fetches how the player and his friends stand in the rankings that are on display.
class FellowRankDataSynchronizer {
public:
    static bool isNeedSync() {
        return UserFellowRankModel::getSyncState() == UserFellowRankModel::SYNC_STATE_NOT_SYNCED;
    }
    static void syncUserFellowRanks(RZHttpAgent& agent, AsyncCallback done);
};
