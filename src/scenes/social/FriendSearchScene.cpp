/*
 * Shows the player his own code and takes that of somebody else, which search() checks and hands
 * to PlayerPopups to find him and ask for friendship. The form is built once, and m_code stays the
 * link between it and search().
 */
#include "scenes/social/FriendSearchScene.h"

#include "data/user/UserDataManager.h"
#include "sound/SoundManager.h"
#include "text/friend_search.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/common.h"
#include "ui/popup/Popup.h"
#include "ui/social/PlayerPopups.h"
#include "ui/util/NumberText.h"
#include "ui/widgets/RZPopupBoxSprite.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::friend_search;

void FriendSearchScene::initAppearance() {
    setBackground();
    setSceneTitleWithBackButton(text::SCENE_TITLE);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    setInformationBarText(text::FRINE_REGISTER_DESCRIPTION);
    addForm();
    startFade();
    m_isBackKeyEnabled = true;
}

void FriendSearchScene::addForm() {
    constexpr int kDigits = 9;
    constexpr engine::Size kBox{249, 30};
    m_code = RZPopupEditBox::create();
    // At most nine characters, typed on the phone keyboard. That one also has signs that are not
    // digits, so search() still has to look at the text.
    m_code->setMaxLength(kDigits);
    m_code->setInputMode(engine::InputMode::Phone);
    const std::string own = UserDataManager::getInstance().createUserData().getFriendCode();
    const Popup form{.rows = {text::POPUP_YOUR_ID,
                              RZPopupBoxSprite::create(UtilityForKorvel::delimit(own), kBox,
                                                       {.pattern = FontCodes::FONT_PATTERN_16}),
                              text::POPUP_FRIEND_ID, m_code},
                     .width = 303,
                     .buttons = {{text::POPUP_BUTTON_TEXT, [this] { search(); }}}};
    RZPopupWindow* const window = form.create(TouchPriority::LIST);
    window->setPosition(rzlayout::common::POPUP_POSITION.getCenterPoint());
    getBaseLayer()->addChild(window);
    // Last, since the box's place on the screen depends on the window's position and parent.
    m_code->updateEditBoxPosition();
}

void FriendSearchScene::search() {
    const std::string code = m_code->getText();
    // With nothing entered, or while the scene is busy, the button does nothing.
    if (isBusy() || code.empty()) {
        return;
    }
    const auto clear = [this] { m_code->setText(""); };
    // "12#4" is not searched for: the box is emptied and a notice appears. Otherwise the emptying
    // is left to the search, which gets it as a callback.
    if (code.find('#') != std::string::npos) {
        clear();
        popups().showNotice(text::INVALID_CODE);
    } else {
        PlayerPopups::searchAndAskForFriendship(*this, code, true, clear);
    }
}

void FriendSearchScene::backButtonPressed() {
    SoundManager::playTapSE();
    goHome();
}
