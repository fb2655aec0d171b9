#include "scenes/menu/PasswordMoveScene.h"

#include "framework/core/Utf8.h"
#include "scenes/menu/AccountMenuScene.h"
#include "scenes/menu/MovedAccount.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "ui/animation/UIAnimation.h"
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
    constexpr int kGap = 8;
    addFrame();
    setSceneLongTitleWithBackButton(DATA_MIGRATION, true);
    RZPopupWindow* window = RZPopupWindow::createMessagePopup(TouchPriority::LIST, {303, 0});
    window->addTwoButton(
        SEND, [this] { send(); }, CANCEL, [this] { cancel(); });
    window->addHeight(kGap);
    m_password = addBox(*window, engine::InputMode::SingleLine);
    window->addLabel(PASSWORD);
    window->addHeight(kGap);
    m_code = addBox(*window, engine::InputMode::Decimal);
    window->addLabel(USER_ID);
    window->addHeight(kGap);
    window->addLabel(CAN_NOT_TRANSFER_JEWELS_1, FontCodes::FONT_COLOR_RED);
    window->addLabel(CAN_NOT_TRANSFER_JEWELS_3.get() +
                     std::string(CAN_NOT_TRANSFER_JEWELS_2.get()));
    window->addHeight(kGap);
    window->addLabel(CAN_NOT_TRANSFER_MAIL_1, FontCodes::FONT_COLOR_RED);
    window->addLabel(CAN_NOT_TRANSFER_MAIL_2);
    window->addHeight(kGap);
    window->addTextArea(CAN_TRANSFER_GAME_DATA_2.get() + std::string("\n") +
                        CAN_TRANSFER_GAME_DATA_1.get());
    window->addHeight(kGap);
    window->resizeHeight();
    window->setPosition(UtilityForKorvel::getGameWindowCenter() + kBelowTitle);
    getBaseLayer()->addChild(window);
    m_code->updateEditBoxPosition();
    m_password->updateEditBoxPosition();
    UIAnimation::sliding(window);
    startFade();
}

RZPopupEditBox* PasswordMoveScene::addBox(RZPopupWindow& window, engine::InputMode mode) {
    RZPopupEditBox* box = RZPopupEditBox::create();
    box->setMaxLength(kLongest);
    box->setInputMode(mode);
    box->setDelegate(this);
    window.addItem(box);
    return box;
}

void PasswordMoveScene::editBoxEditingDidEnd(engine::EditBox* box) {
    box->setText(utf8Prefix(box->getText(), kLongest));
}

void PasswordMoveScene::send() {
    SoundManager::playTapSE();
    const std::string code = m_code->getText();
    const std::string password = m_password->getText();
    if (code.empty() || password.empty() || isBusy()) {
        return;
    }
    const auto request = [code, password](RZHttpAgent& agent, auto done) {
        AccountRequests::moveByPassword(code, password, agent, done);
    };
    askServer(this, request, [this](MoveAnswer answer, const AccountRequests::Account& account) {
        if (answer == MoveAnswer::Yes) {
            showAccount(account);
        } else if (answer == MoveAnswer::Unknown) {
            MovedAccount::beginAnew(*this, answer);
        }
    });
}

void PasswordMoveScene::showAccount(const AccountRequests::Account& account) {
    const auto leave =
        popups().closing([this] { MovedAccount::beginAnew(*this, MoveAnswer::Yes); });
    RZPopupWindow* window = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    window->setPlainText(true);
    window->addButton("OK", leave);
    window->addHeight(RZPopupWindow::MARGIN);
    window->addLabel(RANK.get() + std::to_string(account.level));
    window->addHeight(RZPopupWindow::MARGIN);
    window->addLabel(NICKNAME.get() + account.nickname);
    window->addHeight(RZPopupWindow::MARGIN);
    window->addLabel(TRANSFERRED_DATA);
    window->addHeight(RZPopupWindow::MARGIN);
    window->resizeHeight();
    popups().show(window, leave);
}

void PasswordMoveScene::cancel() {
    if (road() == MenuRoad::Title) {
        backButtonPressed();
        return;
    }
    SoundManager::playTapSE();
    topScene(new AccountMenuScene(AccountPage::Services, road()));
}

void PasswordMoveScene::backButtonPressed() {
    SoundManager::playTapSE();
    endFade([this] { replaceScene(new AccountMenuScene(AccountPage::Password, road())); });
}
