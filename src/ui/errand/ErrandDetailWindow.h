#pragma once

#include "data/errand/ErrandBook.h"
#include "ui/widgets/RZPopupWindow.h"

// All about one errand: what is to be done, how far the player is, what he gets.
class ErrandDetailWindow {
public:
    // Without "challenge" only the button that closes it.
    static RZPopupWindow* create(const Errand& errand, int buttonPriority,
                                 const std::function<void()>& close,
                                 const RZPopupWindow::Buttons& challenge = {});
};
