/*
 * Leads the player through notices one at a time, with m_news deciding what comes next. goOn()
 * reads its step and shows a message, asks the server or leaves. Each finished request comes back
 * to goOn(), as does each answer, so the scene runs in a loop until the step is Leave. Choices
 * reach answer() only after the popups have been closed, and the back key on a notice just brings
 * up an explanation.
 */
#include "scenes/social/ImportantNewsScene.h"

#include "scenes/social/MailPopup.h"
#include "sound/SoundManager.h"
#include "text/important_news_scene.h"
#include "text/message_list.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"

namespace text = rzresource::important_news_scene;
namespace mail = rzresource::message_list;
using Step = ImportantNews::Step;
using Answer = ImportantNews::Answer;

void ImportantNewsScene::initAppearance() {
    setBackground();
    setSceneTitleWithBackButton(mail::SCENE_TITLE_MAIL);
    setInformationBarText(mail::IMPORTANT_MESSAGE_INFORMATION_BAR);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setEnabled(false);
    ask();
}

void ImportantNewsScene::goOn() {
    switch (m_news.step()) {
    case Step::Show:
        if (const auto message = m_news.message()) {
            message->messageType == MessageModel::MESSAGE_TYPE_IMPORTANT ? showTemporary(*message)
                                                                         : show(*message);
        }
        break;
    case Step::Leave: leave(); break;
    default: ask(); break;
    }
}

void ImportantNewsScene::ask() {
    const auto request = [this](RZHttpAgent& agent, auto done) { m_news.ask(agent, done); };
    askServer(this, request, [this](ASYNC_RESULT result) {
        // Message and step are read before end(), which may move m_news on. The checks below need
        // the state the request was made in.
        const auto before = m_news.message();
        const bool takesGift = m_news.step() == Step::TakeGift;
        m_news.end(result);
        const auto now = before ? MessageModel::find(before->messageId) : std::nullopt;
        if (takesGift && result == ASYNC_RESULT_SUCCESS &&
            before->hasGift(MessageModel::GIFT_TYPE_MAGIC_STONE)) {
            getCommonMenu()->getHeader().playMagicStoneAnimation();
        }
        // There is a message now only if there was one before, so both can be compared. The popup
        // about the protection calls goOn() itself; calling it here as well would advance twice.
        if (now && now->isProtected != before->isProtected) {
            tellProtection(now->isProtected);
        } else {
            goOn();
        }
    });
}

// ---- a notice -----------------------------------------------------------------------------------

// A notice that stays in the inbox, if the player likes.
void ImportantNewsScene::show(const MessageModel& message) {
    const auto tap = [this](engine::MenuItem* item) { tapped(item->getTag()); };
    // The back handler keeps its own copy of the message, because the one in goOn() ends with that
    // call.
    popups().show(MailPopup{.message = message, .action = tap, .hasJustReceived = true}.create(),
                  [this, message] { refuseToGo(message); });
}

void ImportantNewsScene::tapped(int button) {
    SoundManager::playTapSE();
    if (button == MailPopup::DELETE) {
        askDeletion(mail::DO_YOU_DELETE_THIS_MESSAGE, "");
    } else {
        // Any button other than the delete and protect ones counts as Ok. The answer waits until
        // the notice has closed, since it may bring up the next one.
        const Answer chosen = button == MailPopup::PROTECT ? Answer::Protect : Answer::Ok;
        popups().close([this, chosen] { answer(chosen); });
    }
}

// A notice that is deleted once the player has read it.
void ImportantNewsScene::showTemporary(const MessageModel& message) {
    const auto ask = [this] { askDeletion(text::DELETE_ONLY_TITLE, text::DELETE_ONLY_MESSAGE); };
    const Popup notice{.title = mail::IMPORTANT_MESSAGE,
                       .rows = {PopupRow::boxed(message.messageBody, 180)},
                       .buttons = {Popup::ok(ask)}};
    // The back key closes nothing here.
    popups().show(notice.create(ScreenPopups::BUTTON_PRIORITY),
                  [this, message] { refuseToGo(message); });
}

void ImportantNewsScene::askDeletion(const std::string& title, const std::string& words) {
    // The notice lies below the question.
    const auto erase = [this] { popups().close([this] { answer(Answer::Delete); }); };
    // Only yes leads to an answer. After no, the loop stays where it was, with the notice still
    // waiting.
    popups().show({.rows = {{title, FontCodes::FONT_PATTERN_16_B}, words},
                   .buttons = {Popup::yes(erase), Popup::no()}});
}

void ImportantNewsScene::refuseToGo(const MessageModel& message) {
    popups().showNotice(message.messageType == MessageModel::MESSAGE_TYPE_IMPORTANT
                            ? text::CANT_BACK_BUTTON_LINE_TEMPORARY
                            : text::CANT_BACK_BUTTON_LINE_PERMANENT);
}

void ImportantNewsScene::answer(Answer answer) {
    m_news.answer(answer);
    goOn();
}

void ImportantNewsScene::tellProtection(bool isProtected) {
    popups().show(createProtectionPopup(isProtected, [this] { goOn(); }));
}

void ImportantNewsScene::leave() {
    // The delegate is copied first, because m_read may be gone with the scene after popScene().
    endFade([this] {
        // The call may lead on to yet another screen.
        const FastDelegate0 read = m_read;
        // After a failure a screen that waits for the call is not told, as it would take the
        // notices for read. With an empty delegate the scene is popped even then.
        if (m_news.hasFailed() && !read.empty()) {
            goHome();
            return;
        }
        popScene();
        read();
    });
}
