/*
 * Warns about deleting the account in a popup whose OK button opens a web page; nothing is deleted
 * here. The popup slides in while the scene fades in, and going back fades out before the menu
 * opens.
 */
#include "scenes/menu/AccountDeleteScene.h"

#include "data/user/UserDataManager.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/UrlEncode.h"
#include "framework/platform/AppBridge.h"
#include "sound/SoundManager.h"
#include "text/faq_scene.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/Popup.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

// The page learns which account is meant from the friend code, which is escaped as it becomes part
// of a query.
void openPage() {
    const std::string own = UserDataManager::getInstance().createUserData().getFriendCode();
    execUrlScheme(
        (KorvelCommon::m_host_app + "/delete_accounts?user_id=" + urlEncode(own)).c_str());
}

}  // namespace

void AccountDeleteScene::initAppearance() {
    using namespace rzresource::faq_scene;
    constexpr engine::Point kBelowTitle{0, -10};
    addFrame();
    setSceneTitleWithBackButton(ACCOUNT_DELETE_TITLE, true);
    setInformationBarText(ACCOUNT_DELETE_BAR);
    const Popup popup{.rows = {{ACCOUNT_DELETE_DETAIL, FontCodes::FONT_PATTERN_10}},
                      .width = 310,
                      .buttons = {Popup::ok(openPage)}};
    RZPopupWindow* const window = popup.create(TouchPriority::LIST);
    window->setPosition(UtilityForKorvel::getGameWindowCenter() + kBelowTitle);
    getBaseLayer()->addChild(window);
    UIAnimation::sliding(window);
    startFade();
}

void AccountDeleteScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The menu is opened from the callback, so that the change of scene doesn't cut off the fade.
    endFade([this] { openMenu(); });
}
