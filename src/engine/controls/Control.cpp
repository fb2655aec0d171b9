/*
 * Keeps the callbacks of a control by event and decides whether a touch is meant for it; derived
 * controls ask acceptsTouch() and report through send().
 */
#include "engine/controls/Control.h"

#include <algorithm>

namespace engine {

Control::Control() {
    setAnchorIgnored(false);
}

bool Control::init() {
    if (!Layer::init()) {
        return false;
    }
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
    return true;
}

void Control::addCallback(ControlEvent event, const Callback& callback) {
    // Adding the same pair again keeps one entry and moves it to the end.
    removeCallback(event, callback);
    m_callbacks.push_back({event, callback});
}

void Control::removeCallback(ControlEvent event, const Callback& callback) {
    std::erase_if(m_callbacks, [&](const Entry& entry) {
        return entry.event == event && entry.callback == callback;
    });
}

void Control::send(ControlEvent event) {
    // Works on a copy, so that a callback may add or remove callbacks without upsetting the loop.
    const std::vector<Entry> callbacks = m_callbacks;
    for (const Entry& entry : callbacks) {
        if (entry.event == event) {
            entry.callback(this);
        }
    }
}

bool Control::isTouchInside(const Touch* touch) const {
    return Rect({}, getContentSize()).contains(convertTouchToNodeSpace(touch));
}

bool Control::acceptsTouch(const Touch* touch) const {
    return m_isEnabled && isVisibleInTree() && isTouchInside(touch);
}

}  // namespace engine
