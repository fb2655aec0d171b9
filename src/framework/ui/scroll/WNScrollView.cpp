/*
 * Turns finger movement into an offset and places a child container at its base position minus
 * that offset. Touch sets are narrowed to one finger: its moves pass through follow() to
 * setOffset() and placeContainer(), and its release springs the content back or starts a slide.
 * Slides are advanced by update() frame by frame, while returns and ordered moves run as actions
 * that close with finishMove(). m_motion decides who may change the offset, and an ordered move
 * refuses direct placement until it ends. buildScrollView() has to run first, since it fixes the
 * base position.
 */
#include "framework/ui/scroll/WNScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/Actions.h"
#include "engine/GLView.h"

using engine::Point;
using engine::Rect;
using engine::Size;
using engine::Touch;
using engine::TouchSet;

namespace lussetApp::ui {
namespace {

constexpr float kSampleInterval = 1.0f / 30;
constexpr float kFriction = 0.5f;
// Slower than this, a release starts no slide.
constexpr float kSlowestFlick = 3;

// An exact fit counts as 1, which avoids dividing by zero and lets isOverScroll() take the content
// as standing at its end, so a release springs it back instead of sliding.
float shareOf(float offset, float most) {
    return most == 0 ? 1 : offset / most;
}

// Between the lower end and the upper one.
Point inRange(const Point& offset, const Point& most) {
    // The upper bound is kept at 0 or more because std::clamp needs ordered bounds: a view 100
    // wide with content 80 wide has a maximum of -20, and the offset becomes 0.
    return {std::clamp(offset.x, 0.0f, std::max(most.x, 0.0f)),
            std::clamp(offset.y, 0.0f, std::max(most.y, 0.0f))};
}

// Where the container stands with an offset, which may be beyond the ends.
Point placeOf(const Point& base, const Point& offset, const Point& most, bool mayBeBeyond) {
    return base - (mayBeBeyond ? offset : inRange(offset, most));
}

}  // namespace

WNScrollView* WNScrollView::create(const Size& viewSize, const Size& contentSize) {
    return engine::makeBy<WNScrollView>(&WNScrollView::initWithSize, viewSize, contentSize);
}

bool WNScrollView::initWithSize(const Size& viewSize, const Size& contentSize) {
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

void WNScrollView::buildScrollView() {
    // Whatever position the container has now becomes offset 0, so it must not be scrolled yet
    // when this runs.
    m_basePosition = m_container->getPosition();
    const Point most = getMaxOffset();
    if (m_start != UNCHANGED) {
        const bool isRight = m_start == TOP_RIGHT || m_start == BOTTOM_RIGHT;
        const bool isTop = m_start == TOP_LEFT || m_start == TOP_RIGHT;
        // Set directly, as setOffset() would drop the axis that the view doesn't scroll along.
        m_offset = {isRight ? most.x : 0, isTop ? most.y : 0};
    }
    placeContainer();
}

// ---- place ----

Point WNScrollView::getMaxOffset() const {
    const Size& content = m_container->getContentSize();
    return {content.width - getContentSize().width, content.height - getContentSize().height};
}

float WNScrollView::getScrollPerX() const {
    return shareOf(m_offset.x, getMaxOffset().x);
}

float WNScrollView::getScrollPerY() const {
    return shareOf(m_offset.y, getMaxOffset().y);
}

void WNScrollView::setScrollPerX(float share) {
    setScrollOffsetX(std::clamp(share, 0.0f, 1.0f) * getMaxOffset().x);
}

void WNScrollView::setScrollPerY(float share) {
    setScrollOffsetY(std::clamp(share, 0.0f, 1.0f) * getMaxOffset().y);
}

void WNScrollView::setScrollOffsetX(float x) {
    setOffset({std::min(x, getMaxOffset().x), m_offset.y});
    placeContainer();
}

void WNScrollView::setScrollOffsetY(float y) {
    setOffset({m_offset.x, std::min(y, getMaxOffset().y)});
    placeContainer();
}

float WNScrollView::alongDirection(const Point& point) const {
    // A view with both directions gets 0 here, so it follows the finger but neither slides nor
    // springs back.
    return m_direction == VERTICAL ? point.y : m_direction == HORIZONTAL ? point.x : 0;
}

void WNScrollView::setOffset(const Point& offset) {
    // During an ordered move m_offset already holds the destination, which must survive until
    // finishMove() places the container.
    if (!isMoving()) {
        m_offset = {m_direction & HORIZONTAL ? offset.x : m_offset.x,
                    m_direction & VERTICAL ? offset.y : m_offset.y};
    }
}

void WNScrollView::placeContainer() {
    updateContainerPosition(m_offset, false);
}

bool WNScrollView::updateContainerPosition(const Point& offset, bool isAnimated) {
    // The offset takes the destination at once and the container catches up. In a view that isn't
    // running, an animated order falls through and is carried out immediately.
    if (isAnimated && isRunning()) {
        m_offset = offset;
        moveContainer(Motion::Sent);
        return true;
    }
    if (isMoving() && !isAnimated) {
        return false;
    }
    // A slide isn't stopped here, because update() places each of its steps through this very
    // method.
    if (isAnimated || m_motion == Motion::Bouncing) {
        stopMotion();
    }
    m_offset = offset;
    m_container->setPosition(
        placeOf(m_basePosition, offset, getMaxOffset(), m_isOverScrollAllowed));
    m_listeners.tell([this](auto& listener) { listener.scrollViewDidScroll(this); });
    return true;
}

// ---- moving by itself, which needs a running view ----

bool WNScrollView::isOverScroll() const {
    const float share = alongDirection({getScrollPerX(), getScrollPerY()});
    // Standing exactly at the upper end counts, at the lower end it doesn't: with a maximum of
    // 200, offset 200 gives share 1 and offset 0 gives share 0.
    return m_isBounceEnabled && (share < 0 || share >= 1);
}

void WNScrollView::beginMotion(Motion motion) {
    scheduleUpdate();
    // A slide that turns into a spring back stays one motion, so listeners hear one beginning and,
    // from finishMove() or stopMotion(), one end.
    if (std::exchange(m_motion, motion) == Motion::None) {
        m_listeners.tell([this](auto& listener) { listener.scrollViewSlideBegan(this); });
    }
}

void WNScrollView::moveContainer(Motion motion) {
    // Drops the earlier action together with its closing call, which would otherwise end the new
    // motion too early.
    m_container->stopAllActions();
    auto* move = engine::MoveTo::create(m_bounceTime, m_basePosition - m_offset);
    m_container->runAction(
        engine::Sequence::create({engine::EaseOut::create(move, m_bounceRate),
                                  engine::Call::create(this, &WNScrollView::finishMove)}));
    beginMotion(motion);
}

void WNScrollView::finishMove() {
    // Must come before placeContainer(), which is refused while the motion is Sent.
    m_motion = Motion::None;
    unscheduleUpdate();
    placeContainer();
    m_listeners.tell([this](auto& listener) { listener.scrollViewSlideEnded(this); });
}

void WNScrollView::stopMotion() {
    if (m_motion != Motion::None) {
        m_motion = Motion::None;
        unscheduleUpdate();
        m_container->stopAllActions();
        m_listeners.tell([this](auto& listener) { listener.scrollViewSlideEnded(this); });
    }
}

bool WNScrollView::bounce() {
    bool mayBounce = isRunning() && isOverScroll();
    // Content that fits has no lower end to be pulled beyond.
    if (mayBounce && alongDirection({getScrollPerX(), getScrollPerY()}) < 0) {
        m_listeners.tell([&](auto& listener) {
            mayBounce = listener.scrollViewBounceUnderMinBegan(this) && mayBounce;
        });
    }
    if (!mayBounce) {
        return false;
    }
    // The nearest end becomes the destination: with a maximum of 200, -30 goes to 0 and 230 to
    // 200.
    setOffset(inRange(m_offset, getMaxOffset()));
    moveContainer(Motion::Bouncing);
    return true;
}

void WNScrollView::slide(const Point& velocity) {
    const float speed = alongDirection(velocity);
    if (isRunning() && m_slideShare > 0 && std::abs(speed) > kSlowestFlick) {
        m_slideVelocity = speed * m_slideShare;
        beginMotion(Motion::Sliding);
    }
}

void WNScrollView::update(float) {
    if (m_motion != Motion::Sliding) {
        // An action moves the container, so the listeners are told here.
        m_listeners.tell([this](auto& listener) { listener.scrollViewDidScroll(this); });
        return;
    }
    // A slide loses half a point of speed per frame, and a quarter once it is below 5: 5.2 becomes
    // 4.7, then 4.45. At 1 or less it ends.
    const float friction = std::abs(m_slideVelocity) < 5 ? kFriction / 2 : kFriction;
    m_slideVelocity -= std::copysign(friction, m_slideVelocity);
    // The content may run beyond an end by half a view.
    const float offset = alongDirection(m_offset);
    // A vertical view 400 high with a maximum of 1000 lets the slide run up to 1200 or down to
    // -200. With bouncing off isOverScroll() is false, so no limit applies.
    const float room = alongDirection({getContentSize().width, getContentSize().height}) / 2;
    const bool isTooFar =
        isOverScroll() && (offset > alongDirection(getMaxOffset()) + room || offset < -room);
    if (!isTooFar && std::abs(m_slideVelocity) > 2 * kFriction) {
        setOffset(m_offset + Point{m_slideVelocity, m_slideVelocity});
        placeContainer();
    } else if (!bounce()) {
        stopMotion();
    }
}

// ---- touches ----

bool WNScrollView::ccTouchBegan(Touch* touch) {
    if (m_isTouched || !isVisibleInTree() ||
        !Rect({}, getContentSize()).contains(convertTouchToNodeSpace(touch))) {
        return false;
    }
    // m_offset holds the end that the content was returning to, so the real place is read back
    // from the container. This comes before stopMotion(), which resets the motion tested here.
    if (m_motion == Motion::Bouncing) {
        // Catches the content on its way back.
        m_offset = m_basePosition - m_container->getPosition();
    }
    if (!m_isOverScrollAllowed) {
        // The content stands at its end, however far it was pulled.
        m_offset = inRange(m_offset, getMaxOffset());
    }
    // An ordered move goes on under the finger; only slides and returns stop.
    if (!isMoving()) {
        stopMotion();
    }
    placeContainer();
    m_isTouched = true;
    m_lastTouch = touch->getLocation();
    m_samples = {};
    // Gives a release before the first timer call a point to measure from. Zero seconds mark a
    // slot that no timer call has filled.
    m_samples[0].point = m_lastTouch;
    schedule(&WNScrollView::sampleTouch, kSampleInterval);
    m_listeners.tell([touch](auto& listener) { listener.scrollViewTouchBegan(touch); });
    return true;
}

bool WNScrollView::follow(Touch* touch) {
    bool mayMove = true;
    m_listeners.tell(
        [&](auto& listener) { mayMove = listener.scrollViewTouchWillMove(touch) && mayMove; });
    if (mayMove) {
        setOffset(m_offset - touch->getDelta());
        placeContainer();
    }
    m_lastTouch = touch->getLocation();
    return mayMove;
}

void WNScrollView::tellMoved(Touch* touch) {
    m_listeners.tell([touch](auto& listener) { listener.scrollViewTouchMoved(touch); });
}

void WNScrollView::ccTouchMoved(Touch* touch) {
    follow(touch);
    tellMoved(touch);
}

void WNScrollView::sampleTouch(float dt) {
    std::shift_right(m_samples.begin(), m_samples.end(), 1);
    m_samples[0] = {m_lastTouch, dt};
}

Point WNScrollView::releaseVelocity(const Point& location) const {
    // Adds the stretch since the newest sample to those between samples, up to the first unfilled
    // slot. For a touch at 0, one sample at 20 after a thirtieth of a second and a release at 30,
    // the way is 30 over two intervals with the default release interval, so the result is -15.
    Point way = location - m_samples[0].point;
    float time = m_releaseInterval;
    for (size_t i = 0; i + 1 < m_samples.size() && m_samples[i].seconds > 0; ++i) {
        way += m_samples[i].point - m_samples[i + 1].point;
        time += m_samples[i].seconds;
    }
    // At least one interval is assumed, so a tiny time can neither inflate the speed nor divide by
    // zero.
    return -way / std::max(time / kSampleInterval, 1.0f);
}

void WNScrollView::ccTouchEnded(Touch* touch) {
    unschedule(&WNScrollView::sampleTouch);
    if (isMoving()) {
        // The content goes where it was sent.
    } else if (isOverScroll()) {
        bounce();
    } else {
        slide(releaseVelocity(touch->getLocation()));
    }
    m_listeners.tell([touch](auto& listener) { listener.scrollViewTouchEnded(touch); });
    // Cleared last, so listeners told of the end still see isTouched() true, along with any motion
    // just begun.
    m_isTouched = false;
}

void WNScrollView::ccTouchCancelled(Touch* touch) {
    unschedule(&WNScrollView::sampleTouch);
    if (!isMoving()) {
        bounce();
    }
    m_listeners.tell([touch](auto& listener) { listener.scrollViewTouchCancelled(touch); });
    m_isTouched = false;
}

void WNScrollView::raiseForceCancelledEvent() {
    unschedule(&WNScrollView::sampleTouch);
    if (!isMoving()) {
        bounce();
    }
    m_listeners.tell([](auto& listener) { listener.scrollViewTouchForceCancelled(); });
    m_isTouched = false;
    // Later events of the finger that was given up no longer match an id, so passOn() ignores
    // them.
    m_touchId = kNoTouch;
}

void WNScrollView::forgetTouches() {
    // Off the stage nobody is told; the view's return makes up for it.
    if (m_isTouched && isRunning()) {
        raiseForceCancelledEvent();
    }
}

void WNScrollView::onEnterTransitionDidFinish() {
    if (m_isTouched) {
        raiseForceCancelledEvent();
    }
    // The view was taken away while the content was on its way.
    if (m_container->getPosition() !=
        placeOf(m_basePosition, m_offset, getMaxOffset(), m_isOverScrollAllowed)) {
        // m_offset has held the destination since the move began, so this finishes the journey at
        // once.
        placeContainer();
    }
    Layer::onEnterTransitionDidFinish();
}

void WNScrollView::cleanup() {
    // What moves the content ends here. It is put in its place if the view comes back; until then
    // nobody shows rows for it, which may be others by now.
    stopMotion();
    Layer::cleanup();
}

void WNScrollView::ccTouchesBegan(const TouchSet& touches) {
    if (isTracking()) {
        // The new finger takes over.
        raiseForceCancelledEvent();
    }
    if (!touches.empty() && ccTouchBegan(touches[0])) {
        m_touchId = touches[0]->getId();
    }
}

void WNScrollView::passOn(const TouchSet& touches, Step step) {
    if (Touch* touch = isTracking() ? findTouch(touches, m_touchId) : nullptr) {
        if (step != &WNScrollView::ccTouchMoved) {
            m_touchId = kNoTouch;
        }
        (this->*step)(touch);
    }
}

void WNScrollView::ccTouchesMoved(const TouchSet& touches) {
    passOn(touches, &WNScrollView::ccTouchMoved);
}

void WNScrollView::ccTouchesEnded(const TouchSet& touches) {
    passOn(touches, &WNScrollView::ccTouchEnded);
}

void WNScrollView::ccTouchesCancelled(const TouchSet& touches) {
    passOn(touches, &WNScrollView::ccTouchCancelled);
}

void WNScrollView::visit() {
    if (!isVisible() || !m_isClipped) {
        Layer::visit();
        return;
    }
    // The scope lives to the end of the method, so the clip covers the whole visit below.
    const engine::ScissorScope scope(getNodeToWorldTransform().apply(Rect({}, getContentSize())));
    Layer::visit();
}

}  // namespace lussetApp::ui
