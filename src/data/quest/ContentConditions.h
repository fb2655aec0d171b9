#pragma once

#include "db/models/master/home/MstUnlockLevelModel.h"

// Which parts of the game the player has come far enough for, told or not.
namespace ContentConditions {

bool isMet(MstUnlockLevelModel::UNLOCK_CATEGORY category);
// Whether he has come far enough, but wasn't told yet.
bool isJustMet(MstUnlockLevelModel::UNLOCK_CATEGORY category);
bool isMetOrUnlocked(MstUnlockLevelModel::UNLOCK_CATEGORY category);

}  // namespace ContentConditions
