/*
 * Watches touches on a rectangle around another node and calls a function for a tap there, or
 * repeatedly while the finger stays. A touch sets m_isPressed when it begins inside; moves can
 * only clear it, and the end of the touch or the timer reads it.
 */
#include "ui/widgets/TapNodeRectCallFuncLayer.h"

using engine::Point;
using engine::Rect;
using engine::Size;
using engine::Touch;

namespace {

// With an interval of 0.1 the first four ticks only count, and the fifth, after about 0.5, is the
// first to call.
constexpr int kTicksBeforeRepeating = 4;

}  // namespace

TapNodeRectCallFuncLayer* TapNodeRectCallFuncLayer::create(Node* watched, const Size& size,
                                                           int touchPriority,
                                                           std::function<void()> tapped,
                                                           float repeatInterval) {
    auto* layer =
        engine::make<TapNodeRectCallFuncLayer>(watched, size, std::move(tapped), repeatInterval);
    layer->setTouchPriority(touchPriority);
    return layer;
}

bool TapNodeRectCallFuncLayer::init(Node* watched, const Size& size, std::function<void()> tapped,
                                    float repeatInterval) {
    if (!Layer::init()) {
        return false;
    }
    m_watched = watched;
    m_size = size;
    m_tapped = std::move(tapped);
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    if (repeatInterval > 0) {
        schedule(&TapNodeRectCallFuncLayer::repeat, repeatInterval);
    }
    return true;
}

bool TapNodeRectCallFuncLayer::isInside(const Touch* touch) const {
    if (!m_watched) {
        return false;
    }
    const Point anchor = m_watched->getAnchorPoint();
    // This is the anchor point in the world. For an anchor of 0.5, 0.5 at 200, 100 and a size of
    // 100 by 40, the area starts at 150, 80.
    const Point center = m_watched->convertToWorldSpace(m_watched->getAnchorPointInPoints());
    const Point origin = center - Point{anchor.x * m_size.width, anchor.y * m_size.height};
    return Rect(origin, m_size).contains(touch->getLocation());
}

bool TapNodeRectCallFuncLayer::ccTouchBegan(Touch* touch) {
    m_ticks = 0;
    // isInside comes first, as it is false once the node is gone; only then may m_watched be used.
    m_isPressed = isInside(touch) && m_watched->isVisible();
    return m_isPressed;
}

void TapNodeRectCallFuncLayer::ccTouchMoved(Touch* touch) {
    // A finger that has left does not count again when it comes back.
    m_isPressed = m_isPressed && isInside(touch);
}

void TapNodeRectCallFuncLayer::ccTouchEnded(Touch* touch) {
    // The flag is cleared before the call, after which this layer may be gone.
    if (std::exchange(m_isPressed, false) && isInside(touch)) {
        call();
    }
}

void TapNodeRectCallFuncLayer::repeat(float) {
    if (m_isPressed && ++m_ticks > kTicksBeforeRepeating) {
        call();
    }
}

void TapNodeRectCallFuncLayer::call() const {
    // The call may end this layer.
    const auto tapped = m_tapped;
    tapped();
}
