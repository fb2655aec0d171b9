/*
 * Sets up the standard window with height 0, to be sized after filling, and leaves the opening and
 * closing animations to UIAnimation, which receives the follow-up action unchanged.
 */
#include "ui/popup/RZPopupHelperPopup.h"

#include "ui/animation/UIAnimation.h"

RZPopupHelperPopup* RZPopupHelperPopup::create() {
    return engine::make<RZPopupHelperPopup>();
}

bool RZPopupHelperPopup::init() {
    return RZPopupWindow::init(kBottomColor, kTopColor, {0, 1}, {DEFAULT_WIDTH, 0});
}

void RZPopupHelperPopup::showPopup(engine::IntervalAction* then) {
    UIAnimation::showPopup(this, then);
}

void RZPopupHelperPopup::closePopup(engine::IntervalAction* then) {
    UIAnimation::closePopup(this, then);
}
