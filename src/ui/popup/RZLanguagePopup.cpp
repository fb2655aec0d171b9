/*
 * Leads the player through the start, select and confirm popups and reports one result to the
 * stored answer. open() replaces the current window and records its step, and back() uses that
 * step to decide where to go. The chosen language waits in m_selected between select and confirm.
 * confirm() then either finishes at once or asks the server first, and finish() closes the window
 * before it calls the answer.
 */
#include "ui/popup/RZLanguagePopup.h"

#include "battle/actors/BattleSave.h"
#include "data/user/UserDataManager.h"
#include "engine/Actions.h"
#include "engine/Application.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/session/DeviceUniqueKey.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/opening.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/opening.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupBoxSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::opening;
using rzresource::Resource;

namespace {

// The HTTP status for too many requests. sendChoice() treats it as the one refusal that gets an
// error popup; other errors end the dialogue with LANGUAGE_NONE.
constexpr int kTooManyChanges = 429;
constexpr int kSmallGap = 8;
constexpr engine::Color3 kDimmed{100, 100, 100};

// The references need resources and layouts that live as long as the table below.
struct Choice {
    RZLanguage::LANGUAGE_TYPE language;
    const Resource& name;
    const rzlayout::Layout& button;
};

// The order of the rows is the order of the buttons in fillSelect(). A language without a row gets
// no button, and nameOf() has no name of its own for it.
const Choice kChoices[] = {
    {RZLanguage::LANGUAGE_ENGLISH, ENGLISH_LANGUAGE, rzlayout::opening::LANGUAGE_BUTTON_EN},
    {RZLanguage::LANGUAGE_FRENCH, FRENCH_LANGUAGE, rzlayout::opening::LANGUAGE_BUTTON_FR},
    {RZLanguage::LANGUAGE_KOREAN, KOREAN_LANGUAGE, rzlayout::opening::LANGUAGE_BUTTON_KO},
};

std::string nameOf(RZLanguage::LANGUAGE_TYPE language) {
    for (const Choice& choice : kChoices) {
        if (choice.language == language) {
            return choice.name;
        }
    }
    // Reached for a language without a row in kChoices, such as LANGUAGE_NONE.
    return LANGUAGE;
}

void playTap() {
    SoundManager::playTapSE();
}

void addText(RZPopupWindow* popup, const std::string& text,
             FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL) {
    popup->addTextArea(text, color, FontCodes::FONT_PATTERN_16_B);
}

void addLanguageName(RZPopupWindow* popup, const std::string& name) {
    constexpr engine::Size kSize{249, 30};
    RZPopupBoxSprite* box = RZPopupBoxSprite::create(name, kSize,
                                                     {.pattern = FontCodes::FONT_PATTERN_16_B,
                                                      .alignment = FontCodes::FONT_ALIGNMENT_CENTER,
                                                      .heightMargin = 4});
    // The height in kSize is only a start; the box is fitted to its label before the popup takes
    // it in.
    box->resizeHeightForLabel();
    popup->addItem(box);
}

}  // namespace

RZLanguagePopup* RZLanguagePopup::create() {
    return engine::make<RZLanguagePopup>();
}

// The first start skips the start popup and begins with the selection. A call while a popup is
// open replaces that popup in place, and the earlier answer is dropped without being called.
void RZLanguagePopup::selectLanguage(Answer answer, bool isFirstStart) {
    m_answer = std::move(answer);
    m_isFirstStart = isFirstStart;
    m_selected = RZLanguage::LANGUAGE_NONE;
    open(isFirstStart ? Step::Select : Step::Start, Entrance::InPlace);
}

// Calls the given answer before returning and leaves m_answer and the popups alone. Device
// languages other than French and Korean become English. Unlike finish(), it does not test for an
// empty answer, so the caller must pass a callable one.
void RZLanguagePopup::setLanguageByDeviceInfo(const Answer& answer) const {
    switch (engine::Application::getCurrentLanguage()) {
    case engine::Language::French: answer(RZLanguage::LANGUAGE_FRENCH); break;
    case engine::Language::Korean: answer(RZLanguage::LANGUAGE_KOREAN); break;
    default: answer(RZLanguage::LANGUAGE_ENGLISH);
    }
}

// ---- one popup after the other ------------------------------------------------------------------

void RZLanguagePopup::open(Step step, Entrance entrance) {
    // The old window leaves on the side opposite to the new one's entrance: from Select to Confirm
    // the old goes left while the new comes from the right, and going back reverses both. Clearing
    // m_popup keeps close() from removing the old window in the middle of its slide; the call
    // given to slidOut() removes it instead.
    if (m_popup && entrance != Entrance::InPlace) {
        UIAnimation::slidOut(
            m_popup,
            entrance == Entrance::FromRight ? UIAnimation::kLocationLeft
                                            : UIAnimation::kLocationRight,
            engine::Call::createWithNode([](engine::Node* popup) { popup->removeFromParent(); }));
        m_popup = nullptr;
    }
    // Removes a window that is replaced in place. It also resets m_step to None, so the new step
    // has to be set after it.
    close();
    m_step = step;
    m_popup = RZPopupWindow::createMessagePopup();
    switch (step) {
    case Step::Start: fillStart(m_popup); break;
    case Step::Select: fillSelect(m_popup); break;
    case Step::Confirm: fillConfirm(m_popup); break;
    // Step::Error ends up here; no caller opens Step::None.
    default: fillError(m_popup);
    }
    // The fill functions only add content and height, so the window is sized after they have run.
    m_popup->addHeight(RZPopupWindow::MARGIN);
    m_popup->resizeHeight();
    addChild(m_popup);
    if (entrance != Entrance::InPlace) {
        UIAnimation::slidIn(m_popup, entrance == Entrance::FromRight ? UIAnimation::kLocationRight
                                                                     : UIAnimation::kLocationLeft);
    }
}

// Can be called with no popup open. With the step at None, the back key and back() do nothing
// until the next open().
void RZLanguagePopup::close() {
    m_step = Step::None;
    if (RZPopupWindow* popup = std::exchange(m_popup, nullptr)) {
        popup->removeFromParent();
    }
}

// Wraps a button's action so that a tap counts only while the current popup has no running action;
// the sound is skipped along with the action. The check looks at m_popup at the time of the tap,
// so a button on a window that is sliding out is judged by the window that replaced it.
std::function<void()> RZLanguagePopup::whenStill(std::function<void()> action) {
    return [this, action = std::move(action)] {
        if (m_popup && m_popup->getRunningActionCount() == 0) {
            playTap();
            action();
        }
    };
}

void RZLanguagePopup::fillStart(RZPopupWindow* popup) {
    const int remaining =
        UserDataManager::getInstance().createUserData().getDisplayLocaleRemainChangeCount();
    // A missing key and an empty one both mean that there is no account yet.
    const bool hasAccount = !DeviceUniqueKey::get().value_or("").empty();
    // Serves both the single back button and the No button; in the Start step back() finishes with
    // LANGUAGE_NONE.
    const auto leave = whenStill([this] { back(); });
    // With an account and 0 changes left the player can only go back; with 1 left the choice is
    // Yes or No. Without an account the count is neither checked nor shown. The buttons are added
    // first and the heading last, as the window fills from the bottom up.
    if (hasAccount && remaining <= 0) {
        popup->addButton(rzresource::common::BACK_STR, leave);
    } else {
        popup->addYesNoButton(whenStill([this] { open(Step::Select, Entrance::FromRight); }),
                              leave);
    }
    popup->addHeight(kSmallGap);
    if (hasAccount) {
        if (Quest::isBattleKept()) {
            addText(popup, BATTLE_DATA_WILL_BE_LOST, FontCodes::FONT_COLOR_RED);
            popup->addHeight(kSmallGap);
        }
        popup->addLabel(formatText(DISPLAY_LOCALE_REMAIN_CHANGE_COUNT_MESSAGE.get(), remaining),
                        FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_16_B);
        popup->addHeight(kSmallGap);
    }
    addText(popup, LANGUAGE_CHANGE_LIMIT, FontCodes::FONT_COLOR_RED);
    popup->addHeight(kSmallGap);
    addText(popup, ASK_LANGUAGE_CHANGE);
    popup->addHeight(RZPopupWindow::MARGIN);
    addLanguageName(popup, LANGUAGE);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(CURRENT_LANGUAGE_LABEL, FontCodes::FONT_COLOR_NORMAL,
                    FontCodes::FONT_PATTERN_16_B);
}

void RZLanguagePopup::fillSelect(RZPopupWindow* popup) {
    // On the first start there is no start popup to return to, so the back button is left out and
    // the limit is shown here instead.
    if (m_isFirstStart) {
        addText(popup, LANGUAGE_CHANGE_LIMIT, FontCodes::FONT_COLOR_RED);
    } else {
        popup->addButton(rzresource::common::BACK_STR, whenStill([this] { back(); }));
    }
    popup->addHeight(kSmallGap);
    std::vector<engine::MenuItem*> buttons;
    for (const Choice& choice : kChoices) {
        RZMenuItemSprite* button = RZMenuItemSprite::create(
            UtilityForLayout::safeCreateForCCSprite(choice.button.getFilename()));
        button->setCallback(whenStill([this, language = choice.language] { choose(language); }));
        // A language that cannot be taken now keeps its place among the buttons, but is greyed and
        // does not react.
        if (!RZLanguage::isChangeable(choice.language)) {
            button->setEnabled(false);
            button->setColor(kDimmed);
        }
        buttons.push_back(button);
    }
    popup->addButtonsFromTopLeft(buttons, 0, 1, -1, {0, 0});
    popup->addHeight(RZPopupWindow::MARGIN);
    addLanguageName(popup, LANGUAGE);
    popup->addHeight(kSmallGap);
    popup->addLabel(CURRENT_LANGUAGE_LABEL, FontCodes::FONT_COLOR_NORMAL,
                    FontCodes::FONT_PATTERN_13);
    popup->addHeight(kSmallGap);
    popup->addLabel(SELCT_LANGUAGE, FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_16_B);
}

void RZLanguagePopup::fillConfirm(RZPopupWindow* popup) {
    // Comes from m_selected, which choose() has set before this popup is built. No leads back to
    // the selection, not out of the dialogue.
    const std::string name = nameOf(m_selected);
    popup->addYesNoButton(whenStill([this] { confirm(); }), whenStill([this] { back(); }));
    popup->addHeight(RZPopupWindow::MARGIN);
    addText(popup, formatText(m_isFirstStart ? ARE_YOU_SURE_LANGUAGE.get()
                                             : ARE_YOU_SURE_LANGUAGE_CHANGE.get(),
                              name));
    popup->addHeight(RZPopupWindow::MARGIN);
    addLanguageName(popup, name);
}

void RZLanguagePopup::fillError(RZPopupWindow* popup) {
    // In the Error step back() finishes with LANGUAGE_NONE, so the owner is told that nothing
    // changes.
    popup->addYesButton([this] { back(); });
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(SELECT_LANGUAGE_ERROR_MESSAGE, FontCodes::FONT_COLOR_NORMAL,
                    FontCodes::FONT_PATTERN_16_B);
}

// ---- what the player does -----------------------------------------------------------------------

void RZLanguagePopup::choose(Language language) {
    // Has to be set before open(), because fillConfirm() reads it while the popup is being built.
    m_selected = language;
    open(Step::Confirm, Entrance::FromRight);
}

// Start and Error leave the dialogue, Confirm returns to Select, and Select returns to Start. On
// the first start Select stays open, so the player has to pick a language.
void RZLanguagePopup::back() {
    switch (m_step) {
    case Step::Start:
    case Step::Error: finish(RZLanguage::LANGUAGE_NONE); break;
    case Step::Select:
        if (!m_isFirstStart) {
            open(Step::Start, Entrance::FromLeft);
        }
        break;
    case Step::Confirm: open(Step::Select, Entrance::FromLeft); break;
    case Step::None: break;
    }
}

// The key is marked as handled whenever a popup is open, even on the first start's selection,
// where back() changes nothing. With no popup open the mark is left alone.
void RZLanguagePopup::keyBackClicked() {
    if (m_step != Step::None) {
        BackKeyExecuteStatus::instance()->setIsDone(true);
        playTap();
        back();
    }
}

// The server is asked only about a real change after the first start. With English current,
// choosing French sends a request, while choosing English again finishes at once with English.
void RZLanguagePopup::confirm() {
    if (!m_isFirstStart && m_selected != RZLanguage::getCurrentLanguage()) {
        sendChoice();
    } else {
        finish(m_selected);
    }
}

void RZLanguagePopup::sendChoice() {
    // A reply that arrives without an HTTP error still counts as unexpected unless its status is
    // "ok".
    const auto read = [](yajl_val reply) {
        return ServerObject(reply).text("status") == "ok" ? ASYNC_RESULT_SUCCESS
                                                          : ASYNC_RESULT_UNEXPECTED;
    };
    const auto judge = [](const RZHttpError& error) {
        return error.getStatusCode() == kTooManyChanges ? ASYNC_RESULT_FAILURE
                                                        : ASYNC_RESULT_UNEXPECTED;
    };
    const ServerCall call{
        .path = "/users/set_display_locale.json",
        .body = rizud::alt_json::jsonObject({{"locale", RZLanguage::LANGUAGE_CODES[m_selected]}}),
        .statusHandling = {{kTooManyChanges, HTTPERROR_HANDLING_CALLBACK}},
        .judge = judge};
    // The first lambda refers to the local call and read, so it must run before sendChoice()
    // returns. A 429 becomes ASYNC_RESULT_FAILURE and opens the error popup; a 500 becomes
    // ASYNC_RESULT_UNEXPECTED and finishes with LANGUAGE_NONE.
    askServer(
        this, [&](RZHttpAgent& agent, auto done) { callServer(agent, call, read, done); },
        [this](ASYNC_RESULT result) {
            if (result == ASYNC_RESULT_FAILURE) {
                open(Step::Error, Entrance::InPlace);
                // open() has just put the error window into m_popup, so this animates the new
                // window and not the one it replaced.
                UIAnimation::scaleIn(m_popup);
            } else {
                finish(result == ASYNC_RESULT_SUCCESS ? m_selected : RZLanguage::LANGUAGE_NONE);
            }
        });
}

// Closing comes first, so the answer may start a new selection without its popup being removed
// here. The local copy keeps the function alive while it runs, and no member is touched after it.
void RZLanguagePopup::finish(Language language) {
    close();
    if (m_answer) {
        // The answer may end this popup.
        const Answer answer = m_answer;
        answer(language);
    }
}
