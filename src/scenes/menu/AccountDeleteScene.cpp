#include "scenes/menu/AccountDeleteScene.h"

#include "data/user/UserDataManager.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/UrlEncode.h"
#include "framework/platform/AppBridge.h"
#include "sound/SoundManager.h"
#include "text/faq_scene.h"
#include "ui/animation/UIAnimation.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

void openPage() {
    SoundManager::playTapSE();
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
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(TouchPriority::LIST, {310, 0});
    popup->addYesButton(openPage);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(ACCOUNT_DELETE_DETAIL, FontCodes::FONT_COLOR_NORMAL,
                       FontCodes::FONT_PATTERN_10);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    popup->setPosition(UtilityForKorvel::getGameWindowCenter() + kBelowTitle);
    getBaseLayer()->addChild(popup);
    UIAnimation::sliding(popup);
    startFade();
}

void AccountDeleteScene::backButtonPressed() {
    SoundManager::playTapSE();
    endFade([this] { openMenu(); });
}
