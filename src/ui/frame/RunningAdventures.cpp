/*
 * Combines two conditions for each kind of adventure: the player's unlocked category and content
 * that is active now. The lock is asked first, so a locked category ends the check without a look
 * at the events.
 */
#include "ui/frame/RunningAdventures.h"

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "db/models/master/coop/MstCoopAdventureModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "framework/core/Clock.h"

using Lock = TutorialContentLockUtility;
using Unlock = MstUnlockLevelModel;

bool RunningAdventures::hasCoop() {
    // Unlike the other two, co-op is judged by its master data at the present second.
    return Lock::isUnlockContentCategory(Unlock::UNLOCK_CATEGORY_COOP) &&
           MstCoopAdventureModel::hasAvailableModel(Clock::wallSeconds());
}

bool RunningAdventures::hasBoardGame() {
    return Lock::isUnlockContentCategory(Unlock::UNLOCK_CATEGORY_MAP_GAME) &&
           MapGameEventDataManager::getInstance().isEventActive();
}

bool RunningAdventures::hasRaid() {
    return Lock::isUnlockContentCategory(Unlock::UNLOCK_CATEGORY_VINCLA_BATTLE) &&
           VinclaBattleEventDataManager::getInstance().isEventActive();
}
