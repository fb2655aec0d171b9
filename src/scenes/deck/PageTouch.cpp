/*
 * Turns the phases of a touch into calls on the page area under it. begin() copies that area, so
 * the later phases don't need the page any more.
 */
#include "scenes/deck/PageTouch.h"

#include <utility>

#include "engine/Touch.h"

void PageTouch::begin(const CrewPage* page, const engine::Touch* touch) {
    const CrewPage::Area* const area = page && touch ? page->find(touch->getLocation()) : nullptr;
    m_area = area ? *area : CrewPage::Area();
    m_isHeld = false;
    if (m_area.press) {
        m_area.press(true);
    }
}

void PageTouch::letGo() {
    // Emptied before the call, so press(false) comes once per touch.
    if (const auto press = std::exchange(m_area.press, {})) {
        press(false);
    }
}

void PageTouch::select() {
    const auto tap = std::exchange(m_area, {}).tap;
    if (tap && !m_isHeld) {
        tap();
    }
}

void PageTouch::hold() {
    if (const auto hold = m_area.hold) {
        // Set first, so that the select() that follows the hold isn't taken for a tap.
        m_isHeld = true;
        letGo();
        hold();
    }
}
