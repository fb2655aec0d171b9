/*
 * Tells from which level a part of the game is open. The category is the key for the level and for
 * the row's id, by which other tables such as the speeches refer to it.
 */
#pragma once

#include <cstdint>

#include "db/master/MstUnlockLevel.h"

// The player's level from which a part of the game is open.
class MstUnlockLevelModel : public masterdb9::MstUnlockLevel {
public:
    using MstUnlockLevel::MstUnlockLevel;

    // These numbers are compared with the category column of the master data and cast from it, so
    // existing ones can't be renumbered.
    enum UNLOCK_CATEGORY {
        UNLOCK_CATEGORY_NONE = 0,
        UNLOCK_CATEGORY_EVENT_QUEST = 2,
        UNLOCK_CATEGORY_CHALLENGE_QUEST = 3,
        UNLOCK_CATEGORY_ZUROVEZ_ERARO = 4,
        UNLOCK_CATEGORY_MAP_GAME = 5,
        UNLOCK_CATEGORY_VINCLA_BATTLE = 6,
        UNLOCK_CATEGORY_ALLIANCE = 7,
        UNLOCK_CATEGORY_VOYAGE = 8,
        UNLOCK_CATEGORY_ZUROVEZ_ERARO_GP = 9,
        UNLOCK_CATEGORY_COOP = 10,
        UNLOCK_CATEGORY_ASSAULT_RUMBLE = 11,
    };

    // 0 for what is always open.
    static int getUnlockLevel(UNLOCK_CATEGORY category);
    // Reaching the level is enough: with an unlock level of 10, a player at 10 passes and one at 9
    // doesn't.
    static bool isUnlockLevelOver(UNLOCK_CATEGORY category, int userLevel) {
        return userLevel >= getUnlockLevel(category);
    }
    // -1 for none.
    static int64_t getServerIdFromCategory(UNLOCK_CATEGORY category);
    static UNLOCK_CATEGORY getUnlockCategoryFromId(int64_t serverId);
};
