/*
 * Decides whether the player's progress opens a part of the game, and combines that with the flag
 * kept by TutorialContentLockUtility to tell newly earned parts from those already unlocked.
 */
#include "data/quest/ContentConditions.h"

#include "data/arena/ZurovezEraroAttention.h"
#include "data/errand/ErrandBook.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/TutorialContentLockUtility.h"

using Unlock = MstUnlockLevelModel;

bool ContentConditions::isMet(Unlock::UNLOCK_CATEGORY category) {
    // Co-op waits for the rookie errands: a rate of 99 is refused, 100 passes.
    constexpr int kAll = 100;
    switch (category) {
    case Unlock::UNLOCK_CATEGORY_COOP:
        return ErrandBook::getInstance().getRate(ERRAND_GRADE_ROOKIE) >= kAll;
    case Unlock::UNLOCK_CATEGORY_ASSAULT_RUMBLE:
        return ZurovezEraroAttention::getInstance().isRivalMatchUnlocked();
    default:
        return Unlock::isUnlockLevelOver(category,
                                         UserDataManager::getInstance().createUserData().getRank());
    }
}

// False once the flag is set, even while the condition holds.
bool ContentConditions::isJustMet(Unlock::UNLOCK_CATEGORY category) {
    return !TutorialContentLockUtility::isUnlockContentCategory(category) && isMet(category);
}

bool ContentConditions::isMetOrUnlocked(Unlock::UNLOCK_CATEGORY category) {
    return TutorialContentLockUtility::isUnlockContentCategory(category) || isMet(category);
}
