/*
 * Links an account by way of web pages outside the game. The first popup's button runs setUp,
 * which registers this scene as listener and opens the login page with an address to return to.
 * The answer arrives in onCallBack, which replaces the popup by one with the result and a button
 * to the link page.
 */
#include "scenes/menu/LinkAccountScene.h"

#include "data/user/UserDataManager.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/UrlEncode.h"
#include "framework/platform/AppBridge.h"
#include "text/common.h"
#include "text/sns_backup.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/Popup.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::sns_backup;

void LinkAccountScene::initAppearance() {
    addFrame();
    setSceneLongTitleWithBackButton(MTID_LINK_LINKAGE, true);
    setInformationBarText(INFORMATION_BAR_MTID_LINK);
    const auto describe = [](RZPopupWindow& window) {
        constexpr float kHighestText = 200;
        window.addScrollText(MTID_LINK_DESCRIPTION, kHighestText, FontCodes::FONT_COLOR_NORMAL, 1,
                             249, FontCodes::FONT_PATTERN_10);
    };
    show({.rows = {describe}, .buttons = {{SETTING_BUTTON, [this] { setUp(); }}}});
}

void LinkAccountScene::show(const Popup& popup) {
    constexpr engine::Point kBelowTitle{0, -10};
    // One popup at a time: the description makes way for the result.
    if (m_popup) {
        m_popup->removeFromParent();
    }
    m_popup = popup.create(TouchPriority::LIST);
    m_popup->setPosition(UtilityForKorvel::getGameWindowCenter() + kBelowTitle);
    getBaseLayer()->addChild(m_popup);
    UIAnimation::showPopup(m_popup);
}

void LinkAccountScene::browse(const std::string& page) {
    execUrlScheme((KorvelCommon::m_mtid_host + page).c_str());
}

void LinkAccountScene::setUp() {
    MTIDLinkResultChecker::listener = this;
    // This address has a query of its own, so it is encoded below as a single value. Otherwise its
    // "?" and "=" would mix with those of the login page's query.
    const std::string wayBack = KorvelCommon::m_host_app + "/mtidlink/accepted?user_id=" +
                                UserDataManager::getInstance().createUserData().getFriendCode();
    browse("/login.html?client_id=" + urlEncode(KorvelCommon::m_mtid_client_id) +
           "&redirect_uri=" + urlEncode(wayBack) + "&prompt=login");
}

void LinkAccountScene::onCallBack(const std::map<std::string, std::string>& parameters) {
    MTIDLinkResultChecker::listener = nullptr;
    const auto code = parameters.find("code");
    // An answer without a code becomes an empty string, which ends in the general error text
    // below.
    const std::string result = code == parameters.end() ? "" : code->second;
    const auto goToLink = [] {
        browse("/mtlink.html?client_id=" + urlEncode(KorvelCommon::m_mtid_client_id));
    };
    show({.title = MTID_LINK,
          .rows = {8, result == "200"    ? MTID_LINK_RESULT_SUCCESS
                      : result == "1008" ? MTID_LINK_RESULT_DISABLE
                                         : rzresource::common::UNEXPECTED_ERROR_MSG},
          .buttons = {{GO_TO_LINK_BUTTON, goToLink}}});
}
