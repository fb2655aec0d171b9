/*
 * Builds two windows for the FAQ: one with the player's friend code and buttons to copy it or open
 * a page, and one that tells that the copy is done. What the buttons do comes from the caller, who
 * also has to show the returned windows.
 */
#include "ui/popup/UtilityForFAQPopup.h"

#include "data/user/UserDataManager.h"
#include "text/common.h"
#include "text/faq_scene.h"
#include "text/misc_menu.h"
#include "ui/util/NumberText.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZPopupBoxSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr engine::Size kSize{310, 300};
constexpr engine::Size kIdSize{249, 30};
constexpr int kAnswerGap = 8;

}  // namespace

RZPopupWindow* UtilityForFAQPopup::createFAQMenuPopup(const TapAction& copy,
                                                      const TapAction& open) {
    using namespace rzresource::faq_scene;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(0, kSize);
    // Rows go in from the bottom up, so this button ends up lowest and the description on top.
    popup->addButton(POPUP_OPEN_URL_BUTTON, open);
    popup->addHeight(kAnswerGap);
    popup->addButton(POPUP_COPY_BUTTON, copy);
    popup->addHeight(RZPopupWindow::MARGIN);
    const std::string code = UserDataManager::getInstance().createUserData().getFriendCode();
    // delimit() changes only the code shown here; what gets copied is up to the caller's "copy"
    // action.
    popup->addItem(RZPopupBoxSprite::create(UtilityForKorvel::delimit(code), kIdSize,
                                            {.pattern = FontCodes::FONT_PATTERN_16}));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(POPUP_YOUR_ID);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(POPUP_DESCRIPTION_1.get() + std::string(rzresource::common::LINE_BREAK) +
                       POPUP_DESCRIPTION_2.get());
    popup->addHeight(RZPopupWindow::MARGIN);
    // Comes after the last row, so that the height takes in everything added.
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* UtilityForFAQPopup::createCopyDonePopup(const TapAction& yes) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(TouchPriority::POPUP, kSize);
    popup->addYesButton(yes);
    popup->addTitle(rzresource::misc_menu::COPIED);
    popup->resizeHeight();
    return popup;
}
