#include "scenes/menu/SupportScene.h"

#include "data/user/UserDataManager.h"
#include "framework/platform/AppBridge.h"
#include "net/Faq.h"
#include "scenes/menu/TitleMenuScene.h"
#include "sound/SoundManager.h"
#include "text/faq_scene.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/UtilityForFAQPopup.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

constexpr engine::Point kBelowTitle{0, -10};
constexpr int kCopyDonePriority = -400;

}  // namespace

void SupportScene::initAppearance() {
    setDimBackground();
    setSceneTitleWithBackButton(rzresource::faq_scene::SCENE_TITLE);
    RZPopupWindow* popup =
        UtilityForFAQPopup::createFAQMenuPopup({this, &SupportScene::copyId}, [] {
            SoundManager::playTapSE();
            Faq::openURL();
        });
    popup->setPosition(UtilityForKorvel::getGameWindowCenter() + kBelowTitle);
    getBaseLayer()->addChild(popup);
    UIAnimation::sliding(popup);
    startFade();
}

void SupportScene::copyId() {
    SoundManager::playTapSE();
    setStringToClipboard(UserDataManager::getInstance().createUserData().getFriendCode().c_str());
    RZPopupWindow* const popup =
        UtilityForFAQPopup::createCopyDonePopup({this, &SupportScene::closeCopyDone});
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_copyDone = RZTouchStopLayer::createBlackTouchStopLayer(kCopyDonePriority);
    m_copyDone->addChild(popup);
    getBaseLayer()->addChild(m_copyDone, 1);
}

void SupportScene::closeCopyDone() {
    SoundManager::playTapSE();
    m_copyDone->removeFromParent();
    m_copyDone = nullptr;
    m_isBackKeyEnabled = true;
}

void SupportScene::backButtonPressed() {
    if (m_copyDone) {
        closeCopyDone();
        return;
    }
    SoundManager::playTapSE();
    endFade([this] { replaceScene(new TitleMenuScene); });
}
