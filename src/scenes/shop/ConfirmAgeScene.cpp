/*
 * Settles the player's age status before the shop opens. askStatus() gets it from the server and
 * take() chooses the next step: a birth date to enter or register, a consent to give, or the shop
 * itself. A successful registration brings a new status, which goes through take() again. The
 * windows on the way replace one another through show(), and the player goes on by openShop() or
 * turns back by leave().
 */
#include "scenes/shop/ConfirmAgeScene.h"

#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/AppBridge.h"
#include "scenes/shop/ShopScene.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/common.h"
#include "text/confirm_age.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/common.h"
#include "ui/layout/confirm_age.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::confirm_age;

namespace {

constexpr float kWidth = 303;
constexpr int kDigits = 8;
// What the footer opens lies over the windows, and takes the taps there.
constexpr int kPriority = TouchPriority::LIST;

// The language alone decides whether a player meets the windows. For the others a fixed date is
// registered when the server has none, and no question is shown.
bool isAsked() {
    return RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
}

// The server wants to know one of every player.
constexpr Birthdate kNobodysBirthdate{.year = 1970, .month = 1, .day = 1};

// Clear of the window's frame.
PopupRow inner(const std::string& words) {
    // The words are captured by value, because the row is built later, when the popup is created,
    // and the argument may be gone by then.
    return [words](RZPopupWindow& window) {
        window.addTextAreaWithInnerWidthMargin(words, 0, FontCodes::FONT_COLOR_NORMAL,
                                               FontCodes::FONT_PATTERN_12,
                                               AUTO_LINE_BREAK_CHARACTERS);
    };
}

// Two columns of 110 make 220, which fits into the window's width of 303.
PopupRow createLimit(const std::string& age, const std::string& limit) {
    constexpr engine::Size kColumn{110, 12};
    return RZPopupWindow::Items{RZTextArea::createTextArea(age, kColumn, {}),
                                RZTextArea::createTextArea(limit, kColumn, {})};
}

}  // namespace

void ConfirmAgeScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    if (m_visit.isAside) {
        // The way back to the waiting screen is leave(), so the footer must not lead elsewhere.
        getCommonMenu()->getFooter().setEnabled(false);
    } else {
        getCommonMenu()->getFooter().setSection(FOOTER_MENU_GASHA);
    }
    setSceneTitleWithBackButton(text::SCENE_TITLE, false, SHORT_TITLE);
    addLinks();
    startFade();
    m_isBackKeyEnabled = true;
    // Comes last, because the answer may lay a window over the finished screen or replace it.
    askStatus();
}

void ConfirmAgeScene::addLinks() {
    const auto addLink = [this](const rzlayout::Layout& place, const std::string& address) {
        RZMenuItemSprite* button = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(place);
        button->enableTapAnimation();
        // The address is copied into the callback, which lives longer than the argument.
        button->setCallback([address] {
            SoundManager::playTapSE();
            execUrlScheme(address.c_str());
        });
        getBaseLayer()->addChild(
            UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
    };
    addLink(rzlayout::confirm_age::USER_AGREEMENT_BUTTON, KorvelCommon::m_terms_of_service_url);
    addLink(rzlayout::confirm_age::PRIVACY_POLICY_BUTTON, KorvelCommon::m_privacy_policy_url);
}

void ConfirmAgeScene::askStatus() {
    askServer(this, UserIdentity::sendBirthdateStatusRequest,
              [this](ASYNC_RESULT result, BirthdateStatus status) {
                  // Without an answer he may be registered: nothing is asked that can't be changed.
                  result == ASYNC_RESULT_SUCCESS ? take(status) : leave();
              });
}

// Handles the answer of both requests, the one for the status and the one that registers a date.
void ConfirmAgeScene::take(BirthdateStatus status) {
    if (status == BirthdateStatus::UNKNOWN) {
        isAsked() ? enterBirthdate() : registerBirthdate(kNobodysBirthdate);
    } else if (status == BirthdateStatus::ADULT || !isAsked()) {
        // A player who wasn't asked goes on as UNKNOWN whatever the server answered, even with
        // UNDER_15, because the registered date says nothing about him.
        openShop(isAsked() ? status : BirthdateStatus::UNKNOWN);
    } else {
        askForConsent(status);
    }
}

// ---- the birth date -----------------------------------------------------------------------------

void ConfirmAgeScene::show(RZPopupWindow* window) {
    // Only one window stands at a time. The entry window takes m_field with it, so that pointer
    // may be used only while this window is shown.
    if (m_window) {
        m_window->removeFromParent();
    }
    m_window = window;
    getBaseLayer()->addChild(window, 1);
}

void ConfirmAgeScene::enterBirthdate() {
    // Made anew on each call, since the former field went away with its window. Whoever answers no
    // in confirm() thus starts with an empty field.
    m_field = RZPopupEditBox::create(1);
    m_field->setTouchPriority(kPriority);
    m_field->setMaxLength(kDigits);
    m_field->setInputMode(engine::InputMode::Phone);
    m_field->setPlaceHolder(text::AGE_POPUP_PLACEHOLDER);
    m_field->setPlaceholderFontColor({166, 166, 166});
    const Popup popup{
        .rows = {inner(text::AGE_POPUP_TITLE), inner(text::AGE_POPUP_EXPLANATION), m_field, 8,
                 inner(text::AGE_POPUP_NOTICE), inner(text::AGE_POPUP_NOTE), 8,
                 createLimit(text::AGE_POPUP_UNDER_15, text::AGE_POPUP_LIMIT_5K), 8,
                 createLimit(text::AGE_POPUP_LESS_THAN_ADULT, text::AGE_POPUP_LIMIT_20K), 8,
                 createLimit(text::AGE_POPUP_ADULT, text::AGE_POPUP_NO_LIMIT)},
        .width = kWidth,
        .buttons = {{text::OK, [this] { readBirthdate(); }}}};
    RZPopupWindow* const window = popup.create(kPriority);
    // The keyboard comes from below.
    window->setPosition({window->getPosition().x, rzlayout::common::TITLE_LABEL.getPoint().y -
                                                      window->getContentSize().height / 2});
    show(window);
    // Has to follow show(), as the field has its final place only once the window is moved and
    // added.
    m_field->updateEditBoxPosition();
}

// An invalid date only empties the field. The window stays for another try and nothing is sent.
void ConfirmAgeScene::readBirthdate() {
    Birthdate birthdate;
    birthdate.setWithString(m_field->getText());
    if (birthdate.isValid()) {
        confirm(birthdate);
    } else {
        m_field->setText("");
    }
}

// Shows the date as it was understood, and only a yes sends it. The buttons hold their own copy,
// because the caller's date is a local variable.
void ConfirmAgeScene::confirm(const Birthdate& birthdate) {
    const std::string date = formatText(rzresource::common::BIRTH_DATE.get(), birthdate.year,
                                        birthdate.month, birthdate.day);
    const Popup popup{
        .rows = {text::AGE_CONFIRM_TITLE, 48, PopupRow::red(date, FontCodes::FONT_PATTERN_21),
                 text::AGE_CONFIRM_WARNING_TEXT},
        .width = kWidth,
        .buttons = {Popup::yes([this, birthdate] { registerBirthdate(birthdate); }),
                    Popup::no([this] { enterBirthdate(); })}};
    show(popup.create(kPriority));
}

// If the request fails for a player who is asked, the status is fetched again: a stored date then
// leads on, UNKNOWN leads back to the entry, and a second failure leaves the screen.
void ConfirmAgeScene::registerBirthdate(const Birthdate& birthdate) {
    const auto request = [birthdate](RZHttpAgent& agent, auto done) {
        UserIdentity::sendBirthdateRegistrationRequest(birthdate, agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result, BirthdateStatus status) {
        if (result == ASYNC_RESULT_SUCCESS) {
            take(status);
        } else if (isAsked()) {
            // The date may stand though the answer was lost.
            askStatus();
        } else {
            leave();
        }
    });
}

// ---- on to the shop -----------------------------------------------------------------------------

void ConfirmAgeScene::askForConsent(BirthdateStatus status) {
    // take() has already dealt with UNKNOWN and ADULT, so any status other than UNDER_15 gets the
    // text with the higher limit.
    const bool isUnder16 = status == BirthdateStatus::UNDER_15;
    const std::string limit =
        isUnder16 ? std::string(text::AGE_POPUP_UNDER_15) + text::AGE_POPUP_LIMIT_5K.get()
                  : std::string(text::AGE_POPUP_LESS_THAN_ADULT) + text::AGE_POPUP_LIMIT_20K.get();
    const Popup popup{
        .rows = {inner(text::AGE_UNDERAGE_TITLE), inner(text::AGE_UNDERAGE_WARNING), limit,
                 PopupRow::buttons({{text::AGREE_AND_BUY, [this, status] { openShop(status); }}}),
                 8},
        .width = kWidth,
        .buttons = {{.label = text::NOT_BUY, .then = [this] { leave(); }, .isBack = true}}};
    show(popup.create(kPriority));
}

// The visit goes along, so the shop also knows the wanted goods and whether a screen waits below.
void ConfirmAgeScene::openShop(BirthdateStatus status) {
    replaceScene(new ShopScene(m_visit, status));
}

void ConfirmAgeScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}

void ConfirmAgeScene::leave() {
    // The visit decides where the player goes, and it does so only when the fade has ended.
    endFade([this] { m_visit.leave(*this); });
}
