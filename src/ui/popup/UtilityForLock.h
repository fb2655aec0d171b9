#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "db/models/master/home/MstUnlockLevelModel.h"

namespace engine {
class Node;
}
class TutorialLockUnlockMessageBalloon;

// Asks before a screen leads to a part of the game that the player may have to open first. The
// answer is null when he may go, and otherwise what the screen shows instead.
namespace UtilityForLock {

TutorialLockUnlockMessageBalloon* checkUnlockAndCreateAttention(
    MstUnlockLevelModel::UNLOCK_CATEGORY category);
// What the lock of a part says that the player hasn't come far enough for.
TutorialLockUnlockMessageBalloon* createLockSpeech(MstUnlockLevelModel::UNLOCK_CATEGORY category);
// For a quest map, with 0 for no quest; "isCategoryChosen" when it opens at a kind of quests.
TutorialLockUnlockMessageBalloon* checkUnlockedQuestAndCreateAttention(int64_t areaId, int questId,
                                                                       bool isCategoryChosen);

// Null without lines; it calls at once then.
TutorialLockUnlockMessageBalloon* createSpeech(const std::vector<std::string>& lines,
                                               std::function<void()> finished = {});

// From which level on a part of the game is open, for its lock.
engine::Node* createLevelLabel(MstUnlockLevelModel::UNLOCK_CATEGORY category);

}  // namespace UtilityForLock
