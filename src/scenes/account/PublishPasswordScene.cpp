/*
 * Has the server issue an id and password for the account and shows them to the player. The screen
 * first opens a popup that asks for consent; its button removes the popup and starts publish(),
 * which makes two requests in a row. Success opens a second popup with the credentials and buttons
 * to copy or mail them, and failure leads back as the back button does. One popup is open at a
 * time, and m_popup points to the latest.
 */
#include "scenes/account/PublishPasswordScene.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UrlEncode.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "framework/platform/AppBridge.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "text/publish_password.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/util/UtilityForLayout.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using namespace rzresource::publish_password;

namespace {

// A child's position counts from its parent's corner, so half the box's size puts the text in its
// middle: a box of 200 by 40 gives (100, 20).
engine::Node* createBox(const std::string& text) {
    engine::Sprite* box = UtilityForLayout::safeCreateForCCSprite("common_text_box.png");
    RZLabelTTF* label = RZLabelTTF::createWithColor(text, FontCodes::FONT_PATTERN_16_B,
                                                    FontCodes::FONT_COLOR_BLACK);
    label->setPosition({box->getContentSize().width / 2, box->getContentSize().height / 2});
    box->addChild(label);
    return box;
}

}  // namespace

std::string PublishPasswordScene::Credentials::getClipboardText() const {
    return "ID:" + userCode + "; Password:" + password + ";";
}

// The template is filled in the order id, password, expiry. The expiry is encoded so that
// characters such as spaces survive in a link.
std::string PublishPasswordScene::Credentials::getMailLink() const {
    return formatText(MAIL_TEMPLATE.get(), userCode, password, urlEncode(expiry));
}

void PublishPasswordScene::publish(RZHttpAgent& agent, const Published& done) {
    struct Account {
        bool exists = false;
        Credentials credentials;
    };
    // The replies arrive after this method has returned, so the callbacks share the ownership of
    // what they fill in.
    const auto account = std::make_shared<Account>();
    const auto readAccount = [account](const JsonTree& reply) {
        const ServerObject members(reply);
        account->exists = members.flag("exist_account");
        account->credentials.userCode = members.text("user_code");
        account->credentials.password = members.text("passcode");
        // A reply without a password counts as failed, so the second request never goes out with
        // an empty one.
        const bool isWhole = !account->credentials.password.empty();
        return isWhole ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
    };
    // Both ways out end here: a failed first request and the end of the second one, good or bad.
    // After a failure the credentials may be empty or lack the expiry, so "done" must look at the
    // result first.
    const AsyncCallback finish =
        inOneBracket(agent, AsyncCallback([account, done](RZHttpAgent& same, ASYNC_RESULT result) {
                         done(same, result, account->credentials);
                     }));
    const auto enter = [account, finish](RZHttpAgent& same, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            finish(same, result);
            return;
        }
        const std::string& password = account->credentials.password;
        const std::string entry = jsonObject({{"password", password},
                                              {"password_confirmation", password},
                                              {"user_code", account->credentials.userCode}});
        // The first reply decides the path: an existing account is updated, otherwise a new one is
        // made. The body is the same for both.
        callServer(
            same,
            {.path = account->exists ? "/accounts/update" : "/accounts",
             .body = jsonObject({JsonMember::json("account", entry)})},
            [account](const JsonTree& reply) {
                // The expiry comes with the second reply alone; the id and password are those of
                // the first.
                account->credentials.expiry = ServerObject(reply).text("password_expire");
            },
            finish);
    };
    callServer(agent, {.path = "/accounts"}, ReplyReader(readAccount), enter);
}

// Both ways in differ only in their frame; the question is asked in either case, and no request
// goes out before it is answered.
void PublishPasswordScene::initAppearance() {
    if (m_isFromTitle) {
        setDimBackground();
        setSceneLongTitleWithBackButton(rzresource::misc_menu::ISSUE_PASS_WORD, true);
    } else {
        setBackground();
        setSceneTitleWithBackButton(PUBLISH_PASSWORD, true);
        setCommonMenu(HEADER_NORMAL);
        getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    }
    startFade();
    m_isBackKeyEnabled = true;
    ask();
}

void PublishPasswordScene::ask() {
    const auto publishNow = [this] {
        // The popup goes before the request begins, so its button can't start a second one. The
        // pointer is cleared in the same step and doesn't outlast the node.
        std::exchange(m_popup, nullptr)->removeFromParent();
        askServer(this, PublishPasswordScene::publish,
                  [this](ASYNC_RESULT result, const Credentials& credentials) {
                      result == ASYNC_RESULT_SUCCESS ? show(credentials) : backButtonPressed();
                  });
    };
    open({.rows = {PopupRow::scrolled(CONFIRM_POPUP_TEXT)},
          .buttons = {{PUBLISH_BUTTON_LABEL, publishNow}}});
}

// The popup lies below the title, so that the arrow there still leads away.
void PublishPasswordScene::open(const Popup& popup) {
    // This overwrites the pointer without removing an earlier popup, so the caller has to take
    // that one away first, as ask() does.
    m_popup = popup.create(TouchPriority::LIST);
    getBaseLayer()->addChild(m_popup);
    UIAnimation::showPopup(m_popup);
}

void PublishPasswordScene::show(const Credentials& credentials) {
    // The buttons are tapped long after this method has ended, so both callbacks keep their own
    // copy of the credentials.
    const auto copy = [credentials] {
        setStringToClipboard(credentials.getClipboardText().c_str());
    };
    const auto sendMail = [credentials] { execUrlScheme(credentials.getMailLink().c_str()); };
    const auto small = [](const std::string& words) {
        return PopupRow(words, FontCodes::FONT_PATTERN_11);
    };
    open({.rows = {lines({small(CAN_TRANSFER_3), small(CAN_TRANSFER_2), small(CAN_TRANSFER_1)}),
                   lines({USER_ID, createBox(credentials.userCode)}),
                   lines({PASS_CODE, createBox(credentials.password)}),
                   lines({REMEMBER_USERID_PASSWORD_2, REMEMBER_USERID_PASSWORD_1})},
          .buttons = {{COPY, copy}, {SEND_MAIL, sendMail}}});
}

void PublishPasswordScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The next scene is made only when the fade has ended.
    endFade([this] { replaceScene(m_back()); });
}
