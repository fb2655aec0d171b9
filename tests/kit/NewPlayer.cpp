/*
 * Syncs through the fixture's agent, pressing OK on popups; -1 if that leads to the title.
 */
#include "tests/kit/NewPlayer.h"

#include "data/user/UserDataManager.h"

int NewPlayer::syncUserData(bool isAfterLogin) {
    return runToEnd([&](const AsyncCallback& done) {
        UserDataManager::getInstance().syncUserData(agent, withoutAnswer(done), isAfterLogin);
    });
}
