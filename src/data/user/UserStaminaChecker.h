#pragma once

#include "data/user/UserDataManager.h"

// Whether the player, as of now, has the stamina for a quest or for a move on a board-game map.
class UserStaminaChecker {
public:
    // Where it isn't enough a recovery helps, which may go beyond the player's maximum.
    bool check(int cost) const { return m_user.getCurrentStamina() >= cost; }
    bool checkMapStamina(int cost) const { return m_user.getCurrentMapStamina() >= cost; }

private:
    const UserDataObject m_user = UserDataManager::getInstance().createUserData();
};
