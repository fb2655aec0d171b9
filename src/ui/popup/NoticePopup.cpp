/*
 * Builds a message window from its lowest part upwards: the button row first, then the caller's
 * extra rows, the boxed message and the title, with resizeHeight() once everything is in.
 */
#include "ui/popup/NoticePopup.h"

#include "ui/widgets/RZPopupBoxSprite.h"

namespace {

constexpr engine::Size kBoxSize{249, 30};

}  // namespace

RZPopupWindow* NoticePopup::create() const {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addButtonGrid(buttons, action);
    popup->addHeight(RZPopupWindow::MARGIN);
    if (addDetails) {
        addDetails(popup);
    }
    if (!message.empty()) {
        RZPopupBoxSprite* box = RZPopupBoxSprite::create(message, kBoxSize, {});
        box->resizeHeightForLabel();
        popup->addItem(box);
    }
    // An untitled window gets a margin at its upper edge instead.
    if (title.empty()) {
        popup->addHeight(RZPopupWindow::MARGIN);
    } else {
        popup->addTitle(title);
    }
    popup->resizeHeight();
    return popup;
}
