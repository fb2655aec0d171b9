#include "ui/scroll/LTScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/Actions.h"
#include "engine/GLView.h"

using engine::Point;
using engine::Rect;
using engine::Size;
using engine::Touch;
using engine::TouchSet;

namespace {

constexpr float kSampleInterval = 1.0f / 30;
// Of the release speed, what the content starts to slide with.
constexpr float kSlideShare = 0.6f;
constexpr float kFriction = 0.5f;
// Slower than this, a release starts no slide.
constexpr float kSlowestFlick = 3;
constexpr float kBounceRate = 3;
// The square of how far a finger may tremble.
constexpr float kTolerance = 5;

float shareOf(float offset, float most) {
    return most == 0 ? 1 : offset / most;
}

}  // namespace

LTScrollView* LTScrollView::create(const Size& viewSize, const Size& contentSize) {
    const auto view = engine::Ref<LTScrollView>::adopt(new LTScrollView());
    return view->initWithSize(viewSize, contentSize) ? autoreleased(view) : nullptr;
}

bool LTScrollView::initWithSize(const Size& viewSize, const Size& contentSize) {
    if (!Layer::init()) {
        return false;
    }
    setContentSize(viewSize);
    m_container = Layer::create();
    m_container->setAnchorIgnored(false);
    m_container->setAnchorPoint({0, 0});
    m_container->setContentSize({std::max(viewSize.width, contentSize.width),
                                 std::max(viewSize.height, contentSize.height)});
    addChild(m_container);
    setTouchMode(engine::TouchMode::AllTouches);
    setTouchEnabled(true);
    return true;
}

void LTScrollView::buildScrollView() {
    m_basePosition = m_container->getPosition();
    const Point most = getMaxOffset();
    if (m_start != UNCHANGED) {
        const bool isRight = m_start == TOP_RIGHT || m_start == BOTTOM_RIGHT;
        const bool isTop = m_start == TOP_LEFT || m_start == TOP_RIGHT;
        m_offset = {isRight ? most.x : 0, isTop ? most.y : 0};
    }
    placeContainer();
}

void LTScrollView::addListener(LTScrollEventListener* listener, std::weak_ptr<const void> handle) {
    const bool isKnown =
        std::any_of(m_listeners.begin(), m_listeners.end(), [&](const Listener& known) {
            return known.listener == listener && !known.handle.expired();
        });
    if (!isKnown) {
        m_listeners.push_back({listener, std::move(handle)});
    }
}

void LTScrollView::tell(const std::function<void(LTScrollEventListener&)>& event) {
    std::erase_if(m_listeners, [](const Listener& listener) { return listener.handle.expired(); });
    const std::vector<Listener> listeners = m_listeners;
    for (const Listener& listener : listeners) {
        if (!listener.handle.expired()) {
            event(*listener.listener);
        }
    }
}

// ---- place ----

Point LTScrollView::getMaxOffset() const {
    const Size& content = m_container->getContentSize();
    return {content.width - getContentSize().width, content.height - getContentSize().height};
}

float LTScrollView::getScrollPerX() const {
    return shareOf(m_offset.x, getMaxOffset().x);
}

float LTScrollView::getScrollPerY() const {
    return shareOf(m_offset.y, getMaxOffset().y);
}

void LTScrollView::setScrollPerX(float share) {
    setScrollOffsetX(std::clamp(share, 0.0f, 1.0f) * getMaxOffset().x);
}

void LTScrollView::setScrollPerY(float share) {
    setScrollOffsetY(std::clamp(share, 0.0f, 1.0f) * getMaxOffset().y);
}

void LTScrollView::setScrollOffsetX(float x) {
    setOffset({std::min(x, getMaxOffset().x), m_offset.y});
    placeContainer();
}

void LTScrollView::setScrollOffsetY(float y) {
    setOffset({m_offset.x, std::min(y, getMaxOffset().y)});
    placeContainer();
}

void LTScrollView::setOffset(const Point& offset) {
    if (!m_isMoving) {
        m_offset = {m_direction & HORIZONTAL ? offset.x : m_offset.x,
                    m_direction & VERTICAL ? offset.y : m_offset.y};
    }
}

void LTScrollView::placeContainer() {
    updateContainerPosition(m_offset, false);
}

void LTScrollView::updateContainerPosition(const Point& offset, bool isAnimated) {
    if (m_isMoving) {
        return;
    }
    m_offset = offset;
    // The last order holds.
    m_container->stopAllActions();
    if (isAnimated) {
        m_isMoving = true;
        moveContainer();
        tell([this](LTScrollEventListener& listener) { listener.scrollViewSlideBegan(this); });
    } else {
        m_container->setPosition(m_basePosition - offset);
        tell([this](LTScrollEventListener& listener) { listener.scrollViewDidScroll(this); });
    }
}

void LTScrollView::moveContainer() {
    auto* move = engine::MoveTo::create(m_bounceTime, m_basePosition - m_offset);
    m_container->runAction(
        engine::Sequence::create({engine::EaseOut::create(move, kBounceRate),
                                  engine::Call::create(this, &LTScrollView::finishMove)}));
}

void LTScrollView::finishMove() {
    m_isMoving = false;
    placeContainer();
    tell([this](LTScrollEventListener& listener) { listener.scrollViewSlideEnded(this); });
}

bool LTScrollView::isOverScroll() const {
    const float share = m_direction == VERTICAL     ? getScrollPerY()
                        : m_direction == HORIZONTAL ? getScrollPerX()
                                                    : 0;
    return share < 0 || share >= 1;
}

void LTScrollView::bounce(bool isTold) {
    if (!m_isBounceEnabled) {
        return;
    }
    const Point most = getMaxOffset();
    const Point target{std::clamp(m_offset.x, 0.0f, std::max(most.x, 0.0f)),
                       std::clamp(m_offset.y, 0.0f, std::max(most.y, 0.0f))};
    setOffset(target);
    m_container->stopAllActions();
    moveContainer();
    if (isTold) {
        tell([this](LTScrollEventListener& listener) { listener.scrollViewSlideBegan(this); });
    }
}

// ---- sliding on ----

void LTScrollView::slide(const Point& velocity) {
    const float speed = m_direction == VERTICAL     ? velocity.y
                        : m_direction == HORIZONTAL ? velocity.x
                                                    : 0;
    if (std::abs(speed) > kSlowestFlick) {
        m_slideVelocity = speed * kSlideShare;
        tell([this](LTScrollEventListener& listener) { listener.scrollViewSlideBegan(this); });
        scheduleUpdate();
    }
}

void LTScrollView::stopSliding() {
    m_slideVelocity = 0;
    unscheduleUpdate();
}

void LTScrollView::update(float) {
    const float friction = std::abs(m_slideVelocity) < 5 ? kFriction / 2 : kFriction;
    m_slideVelocity -= std::copysign(friction, m_slideVelocity);
    if (std::abs(m_slideVelocity) <= 2 * kFriction) {
        stopSliding();
        placeContainer();
        if (isOverScroll()) {
            bounce(false);
        } else {
            tell([this](LTScrollEventListener& listener) { listener.scrollViewSlideEnded(this); });
        }
        return;
    }
    // It may run beyond an end by half a view.
    const bool isVertical = m_direction == VERTICAL;
    const float offset = isVertical ? m_offset.y : m_offset.x;
    const float most = isVertical ? getMaxOffset().y : getMaxOffset().x;
    const float room = (isVertical ? getContentSize().height : getContentSize().width) / 2;
    if (isOverScroll() && (offset > most + room || offset < -room)) {
        stopSliding();
        placeContainer();
        bounce(false);
        return;
    }
    setOffset(m_offset + Point{m_slideVelocity, m_slideVelocity});
    placeContainer();
}

// ---- touches ----

bool LTScrollView::ccTouchBegan(Touch* touch) {
    if (m_isTouched) {
        return false;
    }
    if (isSliding()) {
        stopSliding();
        tell([this](LTScrollEventListener& listener) { listener.scrollViewSlideEnded(this); });
    }
    if (!Rect({}, getContentSize()).contains(convertTouchToNodeSpace(touch))) {
        return false;
    }
    if (!m_isMoving && m_container->getRunningActionCount() > 0) {
        // Catches the content on its way back.
        m_offset = m_basePosition - m_container->getPosition();
    }
    placeContainer();
    m_isTouched = true;
    m_isDragged = false;
    m_touchStart = m_lastTouch = touch->getLocation();
    m_samples = {};
    m_samples[0].point = m_lastTouch;
    tell([touch](LTScrollEventListener& listener) { listener.scrollViewTouchBegan(touch); });
    schedule(&LTScrollView::sampleTouch, kSampleInterval);
    return true;
}

void LTScrollView::ccTouchMoved(Touch* touch) {
    bool mayMove = true;
    tell([&](LTScrollEventListener& listener) {
        mayMove = mayMove && listener.scrollViewTouchWillMove(touch);
    });
    if (!mayMove) {
        return;
    }
    setOffset(m_offset - touch->getDelta());
    placeContainer();
    m_lastTouch = touch->getLocation();
    const Point way = m_lastTouch - m_touchStart;
    m_isDragged = m_isDragged || way.x * way.x + way.y * way.y > kTolerance;
    tell([touch](LTScrollEventListener& listener) { listener.scrollViewTouchMoved(touch); });
}

void LTScrollView::sampleTouch(float dt) {
    std::shift_right(m_samples.begin(), m_samples.end(), 1);
    m_samples[0] = {m_lastTouch, dt};
}

// Points per sample interval; the offset moves against the finger.
Point LTScrollView::releaseVelocity(const Point& location) const {
    Point way = location - m_samples[0].point;
    float time = kSampleInterval / 2;
    for (size_t i = 0; i + 1 < m_samples.size() && m_samples[i].seconds > 0; ++i) {
        way += m_samples[i].point - m_samples[i + 1].point;
        time += m_samples[i].seconds;
    }
    return -way / std::max(time / kSampleInterval, 1.0f);
}

void LTScrollView::releaseTouch() {
    m_isTouched = false;
    m_isDragged = false;
    m_touchStart = {};
}

void LTScrollView::ccTouchEnded(Touch* touch) {
    unschedule(&LTScrollView::sampleTouch);
    if (m_isBounceEnabled && isOverScroll()) {
        bounce(true);
    } else {
        slide(releaseVelocity(touch->getLocation()));
    }
    tell([touch](LTScrollEventListener& listener) { listener.scrollViewTouchEnded(touch); });
    releaseTouch();
}

void LTScrollView::ccTouchCancelled(Touch* touch) {
    unschedule(&LTScrollView::sampleTouch);
    if (isOverScroll()) {
        bounce(true);
    }
    tell([touch](LTScrollEventListener& listener) { listener.scrollViewTouchCancelled(touch); });
    releaseTouch();
}

void LTScrollView::raiseForceCancelledEvent() {
    unschedule(&LTScrollView::sampleTouch);
    if (isOverScroll()) {
        bounce(true);
    }
    tell([](LTScrollEventListener& listener) { listener.scrollViewTouchForceCancelled(); });
    m_isTouched = false;
    m_touchId = kNoTouch;
}

void LTScrollView::onEnterTransitionDidFinish() {
    if (m_isTouched) {
        raiseForceCancelledEvent();
    }
    Layer::onEnterTransitionDidFinish();
}

void LTScrollView::ccTouchesBegan(const TouchSet& touches) {
    if (m_touchId != kNoTouch) {
        // A second finger ends the drag.
        raiseForceCancelledEvent();
    } else if (!touches.empty() && ccTouchBegan(touches[0])) {
        m_touchId = touches[0]->getId();
    }
}

void LTScrollView::passOn(const TouchSet& touches, Step step) {
    if (Touch* touch = m_touchId == kNoTouch ? nullptr : findTouch(touches, m_touchId)) {
        if (step != &LTScrollView::ccTouchMoved) {
            m_touchId = kNoTouch;
        }
        (this->*step)(touch);
    }
}

void LTScrollView::ccTouchesMoved(const TouchSet& touches) {
    passOn(touches, &LTScrollView::ccTouchMoved);
}

void LTScrollView::ccTouchesEnded(const TouchSet& touches) {
    passOn(touches, &LTScrollView::ccTouchEnded);
}

void LTScrollView::ccTouchesCancelled(const TouchSet& touches) {
    passOn(touches, &LTScrollView::ccTouchCancelled);
}

void LTScrollView::visit() {
    if (!isVisible() || !m_isClipped) {
        Layer::visit();
        return;
    }
    const engine::ScissorScope scope(getNodeToWorldTransform().apply(Rect({}, getContentSize())));
    Layer::visit();
}
