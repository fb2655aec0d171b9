/*
 * Lets the player change his name: a popup with an edit box sends the name to the server, then the
 * gifts for it are shown, and after these the scene fades out to the menu. Each step starts from
 * the callback of the one before.
 */
#include "scenes/menu/ChangeUserNameScene.h"

#include <algorithm>

#include "data/user/UserDataManager.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Utf8.h"
#include "text/change_user_name.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/widgets/RZPopupEditBox.h"

using namespace rzresource::change_user_name;

void ChangeUserNameScene::initAppearance() {
    addFrame();
    setSceneTitleWithBackButton(SCENE_TITLE, true);
    setInformationBarText(CHANGE_USER_NAME);
    showNamePopup();
}

void ChangeUserNameScene::showNamePopup() {
    m_name = RZPopupEditBox::create();
    m_name->setMaxLength(KorvelCommon::m_username_length);
    m_name->setInputMode(engine::InputMode::SingleLine);
    m_name->setText(UserDataManager::getInstance().createUserData().getUserName());
    m_name->setDelegate(this);
    const Popup popup{.rows = {POPUP_ENTER_NAME, m_name},
                      .width = 303,
                      .buttons = {Popup::ok([this] { send(); })}};
    m_popup = popup.create(TouchPriority::LIST);
    getBaseLayer()->addChild(m_popup);
    m_name->updateEditBoxPosition();
    UIAnimation::sliding(m_popup);
}

void ChangeUserNameScene::editBoxEditingDidEnd(engine::EditBox* box) {
    // Cuts what was typed to the limit once editing ends, without splitting a UTF-8 character as a
    // cut by bytes could.
    box->setText(utf8Prefix(box->getText(), KorvelCommon::m_username_length));
}

void ChangeUserNameScene::send() {
    std::string name = m_name->getText();
    // Line breaks go before the test for empty, so a name of nothing else isn't sent. The box then
    // shows what is really sent.
    std::erase(name, '\n');
    m_name->setText(name);
    if (name.empty() || isBusy()) {
        return;
    }
    // The name is captured by value, as the request may run after this method has returned.
    const auto request = [name](RZHttpAgent& agent, auto done) {
        UserDataManager::getInstance().sendChangeNameRequest(name, agent, done);
    };
    askServer(this, request, [this, name](ASYNC_RESULT result) {
        // The stored name changes only once the server has accepted it. After any other result the
        // popup stays, and the player can try again.
        if (result == ASYNC_RESULT_SUCCESS) {
            UserDataManager::getInstance().saveUserName(name);
            showGifts();
        }
    });
}

void ChangeUserNameScene::showGifts() {
    // Removed, so that the name can't be sent a second time.
    m_popup->removeFromParent();
    UserDataManager& user = UserDataManager::getInstance();
    // Taken as a copy before the response they come from is cleared.
    const GiftsLayer::Gifts gifts = user.getChangeNameBonuses();
    user.clearJsonRootChangeNameResponse();
    GiftsLayer::show(*this, gifts, [this] { nameChanged(); });
}

void ChangeUserNameScene::nameChanged() {
    endFade([this] { openMenu(); });
}
