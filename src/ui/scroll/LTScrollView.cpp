/*
 * Adds two things to the framework's scroll view: it knows a drag from a trembling finger, and it
 * cancels tracking when more touches begin.
 */
#include "ui/scroll/LTScrollView.h"

namespace {

// How far a finger may tremble.
constexpr float kTolerance = 2.236f;

}  // namespace

LTScrollView* LTScrollView::create(const engine::Size& viewSize, const engine::Size& contentSize) {
    return engine::makeBy<LTScrollView>(&LTScrollView::initWithSize, viewSize, contentSize);
}

LTScrollView::LTScrollView() {
    m_bounceRate = 3;
    m_releaseInterval = 1.0f / 60;
}

bool LTScrollView::ccTouchBegan(engine::Touch* touch) {
    // Comes before the base class decides, so that a touch it refuses still ends the slide.
    if (!isTouched() && isSliding()) {
        stopMotion();
    }
    if (!WNScrollView::ccTouchBegan(touch)) {
        return false;
    }
    m_isDragged = false;
    m_touchStart = touch->getLocation();
    return true;
}

void LTScrollView::ccTouchMoved(engine::Touch* touch) {
    if (follow(touch)) {
        // Once set, this holds until the next accepted touch, even if the finger returns to its
        // start.
        m_isDragged = m_isDragged || m_touchStart.distance(touch->getLocation()) > kTolerance;
        tellMoved(touch);
    }
}

void LTScrollView::ccTouchesBegan(const engine::TouchSet& touches) {
    if (isTracking()) {
        raiseForceCancelledEvent();
    } else {
        WNScrollView::ccTouchesBegan(touches);
    }
}
