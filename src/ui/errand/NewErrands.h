#pragma once

#include "data/errand/UserErrandDataManager.h"

class RZMultiPopupHelper;

// Puts a popup into the queue that lists the errands which the player has just opened; a tap on one
// tells more of it. Errands that he can't see now are left out, and without any there is no popup.
void addNewErrands(RZMultiPopupHelper& popups, int priority, int touchPriority,
                   const UserErrandDataManager::Unlocked& opened);
