#pragma once

#include <yajl/yajl_tree.h>

#include "db/models/SyncState.h"
#include "db/user/UserAchievements.h"

// The achievements that the player earned.
class UserAchievementsModel : public korveldb::UserAchievements,
                              public Synchronised<korveldb::UserAchievements> {
public:
    using UserAchievements::UserAchievements;

    static void insertFromJson(yajl_val entry);
    // For one that comes with a bonus. A failure leaves it to the next synchronisation.
    static void insert(uint64_t serverId, int64_t achievementId, int64_t insertTime,
                       int64_t updateTime);
    static bool isOpenAchievement(int64_t achievementId);
};
