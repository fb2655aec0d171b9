/*
 * Turns a press on a menu item into callbacks for its beginning, its end, a tap and a long hold.
 * selected starts the timer for the hold and unselected cancels it. m_isTapHandled marks a press
 * that has had its answer, so the end callback comes at most once for each press.
 */
#include "ui/widgets/RZMenuItem.h"

#include "framework/core/KorvelCommon.h"
#include "ui/widgets/RZMenu.h"

RZMenuItem* RZMenuItem::create(const TapAction& action) {
    const auto item = engine::Ref<RZMenuItem>::adopt(new RZMenuItem());
    item->setCallback(action);
    return autoreleased(item);
}

void RZMenuItem::setCallback(const TapAction& action) {
    m_tap = action;
    MenuItem::setCallback({this, &RZMenuItem::run});
}

void RZMenuItem::selected() {
    MenuItem::selected();
    m_isTapHandled = false;
    scheduleOnce(&RZMenuItem::heldLong, KorvelCommon::m_long_touch_time);
    m_beganTap(this);
}

void RZMenuItem::heldLong(float) {
    // Set before the menu drops the finger, so that an unselected from here on calls no end
    // callback.
    m_isTapHandled = true;
    auto* menu = dynamic_cast<RZMenu*>(getParent());
    if (!menu) {
        return;
    }
    // The release must not activate the item.
    const bool wasEnabled = menu->isTouchEnabled();
    // A menu that was already switched off stays so, and the long tap isn't reported.
    menu->setTouchEnabled_ForTouched(false);
    if (wasEnabled) {
        menu->setTouchEnabled_ForTouched(true);
        m_longTap(this);
    }
}

void RZMenuItem::unselected() {
    MenuItem::unselected();
    unschedule(&RZMenuItem::heldLong);
    if (!m_isTapHandled) {
        m_isTapHandled = true;
        m_endTap(this);
    }
}

void RZMenuItem::activate() {
    MenuItem::activate();
    m_isTapHandled = true;
}
