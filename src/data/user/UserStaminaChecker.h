#pragma once

#include "data/user/UserDataManager.h"

// Whether the player, as of now, has the stamina for a quest or for a move on a board-game map.
class UserStaminaChecker {
public:
    enum Result {
        ENOUGH = 0,
        MAXIMUM_TOO_LOW = 1,  // no recovery would help
        TOO_LITTLE = 2,
    };

    // "cost" is what the quest takes this time, "fullCost" what it takes as a rule.
    Result check(int cost, int fullCost) const {
        if (m_user.getCurrentStamina() >= cost) {
            return ENOUGH;
        }
        return m_user.getMaxStamina() < fullCost ? MAXIMUM_TOO_LOW : TOO_LITTLE;
    }
    bool checkMapStamina(int cost) const { return m_user.getCurrentMapStamina() >= cost; }

private:
    const UserDataObject m_user = UserDataManager::getInstance().createUserData();
};
