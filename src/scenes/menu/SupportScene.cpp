/*
 * Shows a popup with two actions: one copies the player's friend code, the other opens the FAQ
 * page. The scene serves both the title and the running game, and road() decides on the
 * information bar. It fades in once the popup is in place, and going back fades out before
 * openMenu() runs.
 */
#include "scenes/menu/SupportScene.h"

#include "data/user/UserDataManager.h"
#include "framework/platform/AppBridge.h"
#include "net/Faq.h"
#include "sound/SoundManager.h"
#include "text/faq_scene.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/UtilityForFAQPopup.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr engine::Point kSupportBelowTitle{0, -10};

}  // namespace

void SupportScene::initAppearance() {
    addFrame();
    setSceneTitleWithBackButton(rzresource::faq_scene::SCENE_TITLE);
    if (road() == MenuRoad::InGame) {
        setInformationBarText(rzresource::faq_scene::INFORMATION_BAR);
    }
    RZPopupWindow* popup =
        UtilityForFAQPopup::createFAQMenuPopup({this, &SupportScene::copyId}, [] {
            SoundManager::playTapSE();
            Faq::openURL();
        });
    popup->setPosition(UtilityForKorvel::getGameWindowCenter() + kSupportBelowTitle);
    getBaseLayer()->addChild(popup);
    UIAnimation::sliding(popup);
    startFade();
}

void SupportScene::copyId() {
    SoundManager::playTapSE();
    // The code is read afresh at each tap, and its temporary string lives until this call has
    // returned.
    setStringToClipboard(UserDataManager::getInstance().createUserData().getFriendCode().c_str());
    const auto close = popups().closing();
    RZPopupWindow* const popup = UtilityForFAQPopup::createCopyDonePopup(close);
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    popups().show(popup, close);
}

void SupportScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The menu opens from the callback of the fade, not alongside it.
    endFade([this] { openMenu(); });
}
