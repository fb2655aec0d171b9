/*
 * Lays a popup over a screen, with a black layer behind it, touches stopped at the given priority
 * and the back key passed to a function. showPopup() and closePopup() run the animations. Once
 * closing begins, further touches and the back key no longer reach the popup.
 */
#include "ui/popup/PopupOverlay.h"

#include "ui/animation/UIAnimation.h"
#include "ui/scene/BackKeyExecuteStatus.h"

PopupOverlay* PopupOverlay::create(engine::Node* popup, int priority,
                                   std::function<void()> backKey) {
    return popup ? engine::make<PopupOverlay>(popup, priority, std::move(backKey)) : nullptr;
}

bool PopupOverlay::init(engine::Node* popup, int priority, std::function<void()> backKey) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    setTouchPriority(priority);
    addBlackLayer();
    addChild(popup);
    m_popup = popup;
    // Has to hold a function, as keyBackClicked() calls it without asking.
    m_backKey = std::move(backKey);
    return true;
}

void PopupOverlay::showPopup(engine::IntervalAction* then) {
    UIAnimation::showPopup(m_popup, then);
}

void PopupOverlay::closePopup(engine::IntervalAction* then) {
    m_isClosing = true;
    // What the player has agreed to stays as it is, also if another finger holds a slider.
    addChild(RZTouchStopLayer::createTouchStopLayer(getTouchPriority()), 1);
    UIAnimation::closePopup(m_popup, then);
}

void PopupOverlay::keyBackClicked() {
    // The key counts as handled even while the popup is closing and nothing else happens.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (!m_isClosing) {
        const auto back = m_backKey;  // which may end this popup
        back();
    }
}
