#pragma once

#include "db/models/master/home/MstUnlockLevelModel.h"

// Which parts of the game the player knows to be open.
class TutorialContentLockUtility {
public:
    using Category = MstUnlockLevelModel::UNLOCK_CATEGORY;

    static bool isUnlockContentCategory(Category category);
    // Whether the player has come so far, told or not.
    static bool isUnlockContentCategoryOnDataCondition(Category category, int userRank);
    static bool isUnlockOrLevelOverContentCategory(Category category, int userRank) {
        return isUnlockContentCategory(category) ||
               isUnlockContentCategoryOnDataCondition(category, userRank);
    }
    static bool isJustUnlockedForContentCategory(Category category, int userRank) {
        return !isUnlockContentCategory(category) &&
               isUnlockContentCategoryOnDataCondition(category, userRank);
    }
    static void setUnlockContentCategory(Category category);
    static void removeUnlockedRecordContentCategory(Category category);
};
