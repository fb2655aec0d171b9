/*
 * Shows the player's own profile by passing his friend code to the profile layer, whose callback
 * opens the menu again.
 */
#include "scenes/menu/UserProfileScene.h"

#include "data/user/UserDataManager.h"
#include "ui/popup/UserProfileLayer.h"

void UserProfileScene::initAppearance() {
    setBackground();
    const std::string own = UserDataManager::getInstance().createUserData().getFriendCode();
    getBaseLayer()->addChild(
        UserProfileLayer::create(own, TouchPriority::ABOVE_ALL, [this] { openMenu(); }));
}
