/*
 * Takes an id and a password and has the server move that account to this device. Input is checked
 * here first; after a Yes the player sees the account's name and rank, and the OK button there
 * boots the game anew. The road by which the player came decides where cancelling leads and is
 * handed on to each account menu opened from here.
 */
#include "scenes/menu/PasswordMoveScene.h"

#include "data/account/DataMigration.h"
#include "framework/core/TextFormat.h"
#include "framework/core/Utf8.h"
#include "scenes/menu/AccountMenuScene.h"
#include "scenes/menu/MovedAccount.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "text/sns_backup.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::misc_menu;

namespace {

constexpr int kLongest = 10;
constexpr engine::Point kBelowTitle{0, -10};

}  // namespace

void PasswordMoveScene::initAppearance() {
    addFrame();
    setSceneLongTitleWithBackButton(DATA_MIGRATION, true);
    // Both boxes must exist before the popup is described, because its last rows contain them.
    m_code = createBox(engine::InputMode::Decimal);
    m_password = createBox(engine::InputMode::SingleLine);
    // The phone's keyboard neither corrects nor learns it.
    m_password->setInputFlag(engine::InputFlag::Sensitive);
    Popup popup{.width = 303,
                .buttons = {{SEND, [this] { send(); }}, {CANCEL, [this] { cancel(); }}}};
    popup.add(
        {8, CAN_TRANSFER_GAME_DATA_2.get() + std::string("\n") + CAN_TRANSFER_GAME_DATA_1.get()});
    popup.add({8, lines({CAN_NOT_TRANSFER_MAIL_2, PopupRow::red(CAN_NOT_TRANSFER_MAIL_1)})});
    popup.add({8, lines({CAN_NOT_TRANSFER_JEWELS_3.get() + std::string(CAN_NOT_TRANSFER_JEWELS_2),
                         PopupRow::red(CAN_NOT_TRANSFER_JEWELS_1)})});
    popup.add({8, lines({USER_ID, m_code})});
    popup.add({8, lines({PASSWORD, m_password}), 8});
    RZPopupWindow* const window = popup.create(TouchPriority::LIST);
    window->setPosition(UtilityForKorvel::getGameWindowCenter() + kBelowTitle);
    getBaseLayer()->addChild(window);
    // Comes after the window has its position and its parent, since both decide where the boxes
    // lie on the screen.
    m_code->updateEditBoxPosition();
    m_password->updateEditBoxPosition();
    UIAnimation::sliding(window);
    startFade();
}

RZPopupEditBox* PasswordMoveScene::createBox(engine::InputMode mode) {
    RZPopupEditBox* box = RZPopupEditBox::create();
    box->setMaxLength(kLongest);
    box->setInputMode(mode);
    // Both boxes report to this scene, so editBoxEditingDidEnd() serves either of them.
    box->setDelegate(this);
    return box;
}

void PasswordMoveScene::editBoxEditingDidEnd(engine::EditBox* box) {
    // The limit given to the box is applied once more to the finished text, so that send() reads
    // no more than kLongest characters.
    box->setText(utf8Prefix(box->getText(), kLongest));
}

void PasswordMoveScene::send() {
    const std::string code = m_code->getText();
    const std::string password = m_password->getText();
    // Nothing is said here: with a box left empty, or while a request is running, the tap has no
    // effect. So tapping twice doesn't send twice.
    if (code.empty() || password.empty() || isBusy()) {
        return;
    }
    // Settled without the server: for an id that is already here there is nothing to move.
    if (DataMigration::isAlreadyHere(code)) {
        popups().showNotice(formatText(rzresource::sns_backup::ERROR_ALREADY_BACKUP.get(), ""));
        return;
    }
    const auto request = [code, password](RZHttpAgent& agent, auto done) {
        AccountRequests::moveByPassword(code, password, agent, done);
    };
    askServer(this, request, [this](MoveAnswer answer, const AccountRequests::Account& account) {
        // Unknown means that the account may or may not have moved, so the player can't just go
        // on; beginAnew() shows the error and leads to the title. With the remaining answer the
        // form stays as it is for another try.
        if (answer == MoveAnswer::Yes) {
            showAccount(account);
        } else if (answer == MoveAnswer::Unknown) {
            MovedAccount::beginAnew(*this, answer);
        }
    });
}

void PasswordMoveScene::showAccount(const AccountRequests::Account& account) {
    // The move is done by now, so the popup offers no way back, only the new start.
    popups().show(
        {.rows = {TRANSFERRED_DATA, PopupRow::plain(NICKNAME.get() + account.nickname),
                  RANK.get() + std::to_string(account.level)},
         .buttons = {{"OK", [this] { MovedAccount::beginAnew(*this, MoveAnswer::Yes); }}}});
}

void PasswordMoveScene::cancel() {
    // From the title this is the same as going back. Otherwise it skips the password page and goes
    // to the services page.
    if (road() == MenuRoad::Title) {
        leave();
    } else {
        topScene(new AccountMenuScene(AccountPage::Services, road()));
    }
}

void PasswordMoveScene::leave() {
    // The next scene is set only when the fade has ended.
    endFade([this] { replaceScene(new AccountMenuScene(AccountPage::Password, road())); });
}

void PasswordMoveScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}
