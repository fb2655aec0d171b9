#pragma once

#include <cstdint>

#include "db/models/master/home/MstUnlockLevelModel.h"

class TutorialLockUnlockMessageBalloon;

// Asks before a screen leads to a part of the game that the player may have to open first. The
// answer is null when he may go, and otherwise what the screen shows instead.
namespace UtilityForLock {

TutorialLockUnlockMessageBalloon* checkUnlockAndCreateAttention(
    MstUnlockLevelModel::UNLOCK_CATEGORY category);
// For a quest map, with 0 for no quest; "isCategoryChosen" when it opens at a kind of quests.
TutorialLockUnlockMessageBalloon* checkUnlockedQuestAndCreateAttention(int64_t areaId, int questId,
                                                                       bool isCategoryChosen);

}  // namespace UtilityForLock
