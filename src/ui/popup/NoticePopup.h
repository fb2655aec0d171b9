#pragma once

#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZPopupWindow.h"

// What went wrong or has to be known, in a box over a row of buttons. The caller adds the popup and
// shows it with UIAnimation::showPopup().
struct NoticePopup {
    std::string title;  // none when empty
    std::string message;
    std::vector<RZPopupWindow::ButtonInfo> buttons;
    // Gets the tapped button, with its tag.
    TapAction action;
    int priority = TouchPriority::POPUP;
    // Further rows between the buttons and the message.
    std::function<void(RZPopupWindow*)> addDetails = {};

    RZPopupWindow* create() const;
};
