/*
 * Swallows touches by accepting each one it is given, whether or not it calls back.
 */
#include "ui/widgets/RZTouchLayer.h"

RZTouchLayer* RZTouchLayer::create(const std::function<void()>& callback) {
    auto* layer = engine::make<RZTouchLayer>();
    if (layer) {
        layer->m_callback = callback;
    }
    return layer;
}

bool RZTouchLayer::init() {
    if (!Layer::init()) {
        return false;
    }
    setTouchEnabled(true);
    setTouchMode(engine::TouchMode::OneByOne);
    return true;
}

bool RZTouchLayer::ccTouchBegan(engine::Touch* touch) {
    if (m_callback && m_touchRect != engine::Rect() && m_touchRect.contains(touch->getLocation())) {
        // The call may remove this layer or its function, so a copy is run and no member is used
        // afterwards.
        const auto callback = m_callback;
        callback();
    }
    return true;
}
