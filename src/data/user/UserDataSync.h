#pragma once

#include <cstdint>
#include <vector>

#include "net/http/ServerCall.h"

// The questions to the server about the player's own data. With a batch tag they are parts of that
// batch.
class UserDataSync {
public:
    static void syncUserErrands(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    // The lists that were fetched beside the errands may lack what those have given: they are
    // fetched again before the next question.
    static void noteGiftsOfLogin();
    static void syncUserTimeLimitEvent(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    static void syncUserJewelEvent(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    static void syncUserUniqueGachaData(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);

    static void syncUserAchievements(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    static void reserveSyncUserAchievement();
    static bool isNeedSyncUserAchievement();
    static void syncUserMissions(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    static void reserveSyncUserMissions();
    static bool isNeedSyncUserMissions();

    // How often the player may still draw.
    static void syncFreeGachaRemain(RZHttpAgent& agent, AsyncCallback done);
    static void syncDiscountGashaRemain(RZHttpAgent& agent, AsyncCallback done);
    static void syncBeginnerFreeGachaRemain(RZHttpAgent& agent, AsyncCallback done);

    // Parts of the game that are open to the player.
    static void syncUserUnlockLevels(RZHttpAgent& agent, AsyncCallback done);
    static void updateUserUnlockLevels(const std::vector<int64_t>& ids, RZHttpAgent& agent,
                                       AsyncCallback done);
    static void unlockExistingCategory();

    // Lets the server bring the characters into their new form, page by page; goes on where the
    // last try ended.
    static void syncMergeCharacter(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
};
