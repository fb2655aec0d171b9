#pragma once

#include "db/models/master/home/MstUnlockLevelModel.h"

// Which parts of the game the player knows to be open.
class TutorialContentLockUtility {
public:
    using Category = MstUnlockLevelModel::UNLOCK_CATEGORY;

    static bool isUnlockContentCategory(Category category);
    static void setUnlockContentCategory(Category category);
    static void removeUnlockedRecordContentCategory(Category category);
};
