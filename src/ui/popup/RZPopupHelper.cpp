/*
 * Keeps the open popups as a stack and closes them from the top. An animated close has two halves:
 * closePopup() marks the popup in m_closing and starts the animation, and finishClosing() takes it
 * off the stack afterwards and calls back. removePopup() does without the animation.
 */
#include "ui/popup/RZPopupHelper.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/GLView.h"
#include "framework/core/WeakPointer.h"
#include "ui/popup/RZPopupHelperPopupInterface.h"
#include "ui/widgets/RZTouchStopLayer.h"

RZPopupHelper::~RZPopupHelper() = default;

RZTouchStopLayer* RZPopupHelper::createTouchStopLayer(int priority, bool isBlack) {
    RZTouchStopLayer* layer = isBlack ? RZTouchStopLayer::createBlackTouchStopLayer(priority)
                                      : RZTouchStopLayer::createTouchStopLayer(priority);
    m_touchStopLayer = layer;
    return layer;
}

void RZPopupHelper::removeTouchStopLayer() {
    if (const engine::Ref<engine::Node> layer = std::move(m_touchStopLayer)) {
        layer->removeFromParent();
    }
}

void RZPopupHelper::showPopup(RZPopupHelperPopupInterface* popup, engine::IntervalAction* then) {
    m_popups.push_back({popup, popup->getCCNode()});
    popup->showPopup(then);
}

void RZPopupHelper::closePopup(bool removesTouchStop, std::function<void()> then) {
    // While the top popup is closing, a further call is ignored and its callback is dropped.
    if (m_popups.empty() || m_popups.back().popup == m_closing) {
        return;
    }
    RZPopupHelperPopupInterface* popup = m_popups.back().popup;
    m_closing = popup;
    // The popup may outlive the helper.
    popup->closePopup(engine::Call::create(
        whileAlive(this, [this, popup, removesTouchStop, then = std::move(then)] {
            finishClosing(popup, removesTouchStop, then);
        })));
}

void RZPopupHelper::finishClosing(const RZPopupHelperPopupInterface* popup, bool removesTouchStop,
                                  const std::function<void()>& then) {
    // The callback may destroy the helper, so this handle is checked before any member is used
    // again.
    const auto handle = weakHandle();
    m_closing = nullptr;
    // Searched by pointer, since during the animation another popup may have opened above it or
    // removePopup() may have taken it away. In the latter case the callback still runs.
    const auto found = std::find_if(m_popups.begin(), m_popups.end(),
                                    [popup](const Popup& open) { return open.popup == popup; });
    if (found != m_popups.end()) {
        // The copy holds a reference to the node, which keeps the popup alive through
        // closePopupEnd().
        const Popup closed = *found;
        m_popups.erase(found);
        closed.popup->closePopupEnd();
        engine::GLView::instance().dropSecondTap();
    }
    if (then) {
        then();
    }
    if (handle.expired()) {
        return;
    }
    if (removesTouchStop) {
        removeTouchStopLayer();
    }
    closePopupEnd();
}

void RZPopupHelper::removePopup() {
    if (!m_popups.empty()) {
        const Popup removed = m_popups.back();
        m_popups.pop_back();
        // Otherwise the mark would point to a popup that is gone.
        if (removed.popup == m_closing) {
            m_closing = nullptr;
        }
        removed.popup->closePopupEnd();
    }
}

void RZPopupHelper::removeAllPopup() {
    while (!m_popups.empty()) {
        removePopup();
    }
}

void RZPopupHelper::backKeyPressed() {
    if (!m_popups.empty() && m_popups.back().popup != m_closing) {
        // Copied because the handler may remove the popup from the stack while it is still
        // running.
        const Popup top = m_popups.back();
        top.popup->backKeyPressed();
    }
}
