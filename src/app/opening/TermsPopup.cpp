/*
 * Builds the popup that asks for agreement to the terms. The helpers append from top to bottom, so
 * the order of the calls is the layout. Only the red button reports back to the caller; the links
 * open their pages and leave the popup standing.
 */
#include "app/opening/TermsPopup.h"

#include "framework/core/KorvelCommon.h"
#include "framework/platform/AppBridge.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "text/opening.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

// The height is just a start, as resizeHeight() sets it anew at the end.
constexpr engine::Size kSize{RZPopupWindow::DEFAULT_WIDTH, 300};
constexpr float kTextWidth = 262;
constexpr float kLineSpace = 4;
constexpr int kSmallGap = 8;

void addText(RZPopupWindow* popup, const std::string& text) {
    popup->addItem(RZTextArea::createTextAreaAutoResizeHeight(
        text, kTextWidth,
        {.alignment = FontCodes::FONT_ALIGNMENT_CENTER, .lineSpace = kLineSpace}));
}

void addButton(RZPopupWindow* popup, const std::string& caption,
               RZCommonButton::BUTTON_COLOR_TYPE color, const TapAction& action) {
    popup->addButtonGrid({{.label = caption,
                           .colorType = color,
                           .sizeType = RZCommonButton::BUTTON_LARGE,
                           .fontPattern = FontCodes::FONT_PATTERN_13}},
                         action);
}

void addLink(RZPopupWindow* popup, const std::string& caption, const std::string& address) {
    // Holds a copy of the address, since the tap comes long after this function has returned.
    addButton(popup, caption, RZCommonButton::BUTTON_BROWN, [address] {
        SoundManager::playTapSE();
        execUrlScheme(address.c_str());
    });
    popup->addHeight(kSmallGap);
}

}  // namespace

RZPopupWindow* createTermsPopup(const TapAction& agreed) {
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, kSize);
    // Passed on as it is: the caller's action has to play the sound and remove the popup, as
    // OpeningScene::termsAccepted() does.
    addButton(popup, rzresource::misc_menu::BEGINNING_OF_USE, RZCommonButton::BUTTON_RED, agreed);
    popup->addHeight(kSmallGap);
    addText(popup, rzresource::opening::AGREE);
    popup->addHeight(RZPopupWindow::MARGIN);
    addLink(popup, rzresource::misc_menu::GLOBAL_CONSENT, KorvelCommon::m_global_consent_url);
    addLink(popup, rzresource::misc_menu::PRIVACY_POLICY, KorvelCommon::m_privacy_policy_url);
    addLink(popup, rzresource::misc_menu::ACCEPTABLE_USER_POLICY,
            KorvelCommon::m_terms_of_service_url);
    popup->addHeight(kSmallGap);
    addText(popup, rzresource::opening::RULE);
    popup->addHeight(RZPopupWindow::MARGIN);
    // Comes after the last item, so that the height takes in all of them.
    popup->resizeHeight();
    return popup;
}
