/*
 * Builds a popup with one OK button and a centred text and returns it to the caller, who has to
 * put it on a screen.
 */
#include "app/boot/DayChangePopup.h"

#include "text/common.h"
#include "text/day_change.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr engine::Size kSize{303, 200};
constexpr float kLineSpace = 3;

}  // namespace

RZPopupWindow* createDayChangePopup(const TapAction& ok) {
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, kSize);
    popup->addButton(rzresource::common::OK_STR, ok);
    popup->addHeight(RZPopupWindow::MARGIN);
    // The text wraps at the popup's width less a margin on either side.
    popup->addItem(RZTextArea::createTextAreaAutoResizeHeight(
        rzresource::day_change::DAY_CHANGE_TITLE, kSize.width - 2 * RZPopupWindow::MARGIN,
        {.pattern = FontCodes::FONT_PATTERN_13,
         .alignment = FontCodes::FONT_ALIGNMENT_CENTER,
         .lineSpace = kLineSpace}));
    popup->addHeight(RZPopupWindow::MARGIN);
    // Comes after the last item and margin so that they count; the 200 in kSize is only the height
    // to begin with.
    popup->resizeHeight();
    return popup;
}
