/*
 * Scrolls and zooms a container behind a fixed view. The container's position is the scroll offset
 * and its scale is the zoom, so children and content size go to the container while the view keeps
 * its own size. One finger drags and two pinch; after a drag the container glides on until it is
 * slow or reaches a bound, then settles inside the bounds. Moves made by touch, glide or zoom pass
 * through setContentOffset(), which tells the delegate.
 */
#include "engine/controls/ZoomScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/Actions.h"
#include "engine/GLView.h"

namespace engine {
namespace {

constexpr int kScrollTag = 0x5C01;
constexpr float kSettleTime = 0.15f;
constexpr float kFriction = 0.95f;
// The share of the view by which a bounce may leave the bounds.
constexpr float kInset = 0.2f;

// The low bound wins when the two cross, as they do for content smaller than the view: a view of
// 200 and content of 100 give low 100 and high 0, so 30 becomes 100.
Point clamp(Point point, Point low, Point high) {
    return {std::max(std::min(point.x, high.x), low.x), std::max(std::min(point.y, high.y), low.y)};
}

}  // namespace

ZoomScrollView* ZoomScrollView::create(const Size& viewSize, Node* container) {
    return makeBy<ZoomScrollView>(&ZoomScrollView::initWithViewSize, viewSize, container);
}

bool ZoomScrollView::init() {
    return initWithViewSize({200, 200}, nullptr);
}

bool ZoomScrollView::initWithViewSize(const Size& viewSize, Node* container) {
    if (!Layer::init()) {
        return false;
    }
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
    setViewSize(viewSize);
    setContainer(container ? container : Layer::create());
    return true;
}

void ZoomScrollView::setViewSize(const Size& size) {
    m_viewSize = size;
    // Calls the base class directly, because this class's setContentSize() would resize the
    // container instead.
    Layer::setContentSize(size);
}

void ZoomScrollView::setContentSize(const Size& size) {
    if (m_container) {
        m_container->setContentSize(size);
    } else {
        Layer::setContentSize(size);
    }
}

void ZoomScrollView::setContainer(Node* container) {
    if (!container || container == m_container) {
        return;
    }
    if (m_container) {
        Layer::removeChild(m_container);
    }
    m_container = container;
    // With the anchor in force at the lower left corner, the position is that corner's offset and
    // scaling leaves it in place; the bounds rely on both.
    container->setAnchorIgnored(false);
    container->setAnchorPoint({0, 0});
    // This class's own addChild() would add the container to itself.
    Layer::addChild(container);
}

void ZoomScrollView::addChild(Node* child) {
    m_container->addChild(child);
}

void ZoomScrollView::addChild(Node* child, int zOrder) {
    m_container->addChild(child, zOrder);
}

void ZoomScrollView::addChild(Node* child, int zOrder, int tag) {
    m_container->addChild(child, zOrder, tag);
}

// ---- offsets ----

Point ZoomScrollView::getContentOffset() const {
    return m_container->getPosition();
}

Point ZoomScrollView::maxContainerOffset() const {
    return {0, 0};
}

// The offset at which the content's far edges meet the view's. Content 500 wide in a view of 200
// gives -300 at scale 1 and -800 at scale 2.
Point ZoomScrollView::minContainerOffset() const {
    const Size& size = m_container->getContentSize();
    return {m_viewSize.width - size.width * m_container->getScaleX(),
            m_viewSize.height - size.height * m_container->getScaleY()};
}

// With bouncing on, a view of 200 lets the content go 40 further, so a bound of -300 becomes -340.
Point ZoomScrollView::minInset() const {
    const Point inset{m_viewSize.width * kInset, m_viewSize.height * kInset};
    return m_isBounceable ? minContainerOffset() - inset : minContainerOffset();
}

Point ZoomScrollView::maxInset() const {
    const Point inset{m_viewSize.width * kInset, m_viewSize.height * kInset};
    return m_isBounceable ? maxContainerOffset() + inset : maxContainerOffset();
}

void ZoomScrollView::setContentOffset(const Point& offset, bool isAnimated) {
    if (isAnimated) {
        setContentOffsetInDuration(offset, kSettleTime);
        return;
    }
    // A bouncing view takes the offset as it is; drag() and deaccelerateScrolling() limit it to
    // the insets themselves.
    m_container->setPosition(
        m_isBounceable ? offset : clamp(offset, minContainerOffset(), maxContainerOffset()));
    if (m_delegate) {
        m_delegate->scrollViewDidScroll(this);
    }
}

void ZoomScrollView::setContentOffsetInDuration(const Point& offset, float duration) {
    // Stops a move still under way, so that two don't pull at the container.
    m_container->stopActionByTag(kScrollTag);
    Action* scroll = Sequence::create(
        {MoveTo::create(duration, offset), Call::create(this, &ZoomScrollView::endAnimatedScroll)});
    scroll->setTag(kScrollTag);
    m_container->runAction(scroll);
    // The action moves the container without setContentOffset(), so the delegate is told by this
    // timer until endAnimatedScroll() stops it.
    schedule(&ZoomScrollView::reportScroll);
}

void ZoomScrollView::reportScroll(float) {
    if (m_delegate) {
        m_delegate->scrollViewDidScroll(this);
    }
}

void ZoomScrollView::endAnimatedScroll() {
    unschedule(&ZoomScrollView::reportScroll);
    // Reports once more, so that the delegate learns the final place.
    reportScroll(0);
}

void ZoomScrollView::relocateContainer(bool isAnimated) {
    const Point current = getContentOffset();
    Point settled = clamp(current, minContainerOffset(), maxContainerOffset());
    // An axis that doesn't scroll keeps its place, even outside the bounds.
    if (m_direction == Direction::Vertical) {
        settled.x = current.x;
    } else if (m_direction == Direction::Horizontal) {
        settled.y = current.y;
    }
    if (settled != current) {
        setContentOffset(settled, isAnimated);
    }
}

void ZoomScrollView::deaccelerateScrolling(float) {
    // A new finger ends the glide and takes over the container.
    if (m_isDragging) {
        unschedule(&ZoomScrollView::deaccelerateScrolling);
        return;
    }
    const Point low = minInset();
    const Point high = maxInset();
    const Point wanted = getContentOffset() + m_scrollDistance;
    const Point reached = clamp(wanted, low, high);
    // While no bound is met, each call keeps 95 percent of the step: 20 becomes 19, then 18.05,
    // and falls to 1 or less after 59 calls.
    m_scrollDistance = (m_scrollDistance - (reached - wanted)) * kFriction;
    setContentOffset(reached);

    // An axis that does not scroll always lies at its bound.
    const bool isAtSide =
        m_direction != Direction::Vertical && (reached.x <= low.x || reached.x >= high.x);
    const bool isAtEnd =
        m_direction != Direction::Horizontal && (reached.y <= low.y || reached.y >= high.y);
    const bool isSlow = std::abs(m_scrollDistance.x) <= 1 && std::abs(m_scrollDistance.y) <= 1;
    if (isSlow || isAtSide || isAtEnd) {
        unschedule(&ZoomScrollView::deaccelerateScrolling);
        // The glide may end in the bounce's margin; this brings the container back.
        relocateContainer(true);
    }
}

// ---- zoom ----

float ZoomScrollView::getZoomScale() const {
    return m_container->getScale();
}

void ZoomScrollView::setZoomScale(float scale) {
    const float clamped = std::max(std::min(scale, m_maxScale), m_minScale);
    if (clamped == getZoomScale()) {
        return;
    }
    // What lies in the middle, or between the fingers, stays there.
    const Point center =
        m_activeTouches.size() == 2
            ? (m_activeTouches[0]->getLocation() + m_activeTouches[1]->getLocation()) / 2
            : convertToWorldSpace({m_viewSize.width / 2, m_viewSize.height / 2});
    // The fixed point is noted in the container before scaling, and the offset then makes up for
    // its shift. From offset 0, doubling the scale about the middle of a view of 200 moves that
    // point from 100 to 200, so the offset becomes -100.
    const Point inContainer = m_container->convertToNodeSpace(center);
    m_container->setScale(clamped);
    const Point moved = convertToNodeSpace(center) -
                        convertToNodeSpace(m_container->convertToWorldSpace(inContainer));
    if (m_delegate) {
        // The delegate hears of the zoom before the offset is corrected, and of the scroll after
        // it.
        m_delegate->scrollViewDidZoom(this);
    }
    setContentOffset(getContentOffset() + moved);
}

// ---- touches ----

Rect ZoomScrollView::getViewRect() const {
    return getNodeToWorldTransform().apply(Rect({}, m_viewSize));
}

bool ZoomScrollView::ccTouchBegan(Touch* touch) {
    // Once a drag has moved, further fingers are refused, so a pinch can start only before the
    // first move.
    if (!isVisibleInTree() || m_activeTouches.size() >= 2 || m_isTouchMoved ||
        !getViewRect().contains(touch->getLocation())) {
        return false;
    }
    m_activeTouches.push_back(touch);
    m_isDragging = m_activeTouches.size() == 1;
    // Clears the last glide's step, so that a tap stops the container and doesn't send it on.
    m_scrollDistance = {};
    if (m_isDragging) {
        m_isTouchMoved = false;
        m_touchPoint = convertTouchToNodeSpace(touch);
    } else {
        m_touchLength = m_activeTouches[0]->getLocation().distance(touch->getLocation());
    }
    return true;
}

void ZoomScrollView::ccTouchMoved(Touch* touch) {
    if (!isVisible() ||
        std::find(m_activeTouches.begin(), m_activeTouches.end(), touch) == m_activeTouches.end()) {
        return;
    }
    if (m_activeTouches.size() == 2) {
        pinch();
    } else if (m_isDragging) {
        drag();
    }
}

void ZoomScrollView::drag() {
    // Measured in the view, which stays still; in the container, the point would shift with each
    // scroll.
    const Point point = convertTouchToNodeSpace(m_activeTouches[0]);
    Point distance = point - m_touchPoint;
    if (m_direction == Direction::Vertical) {
        distance.x = 0;
    } else if (m_direction == Direction::Horizontal) {
        distance.y = 0;
    }
    m_touchPoint = point;
    m_isTouchMoved = true;
    // Holds only the latest step, which becomes the glide's first speed when the finger is lifted.
    m_scrollDistance = distance;
    setContentOffset(clamp(getContentOffset() + distance, minInset(), maxInset()));
}

void ZoomScrollView::pinch() {
    const float length =
        m_activeTouches[0]->getLocation().distance(m_activeTouches[1]->getLocation());
    // The scale follows the ratio of the distances: fingers going from 100 to 150 apart make it
    // 1.5 times as large. Fingers that began at one point have no ratio, so that move only notes
    // the distance.
    if (m_touchLength > 0) {
        setZoomScale(getZoomScale() * length / m_touchLength);
    }
    m_touchLength = length;
}

void ZoomScrollView::ccTouchEnded(Touch* touch) {
    // Worked out before forgetTouch(), which clears m_isTouchMoved with the last finger.
    const bool isGliding =
        m_activeTouches.size() == 1 && m_activeTouches[0] == touch && m_isTouchMoved;
    if (isGliding) {
        schedule(&ZoomScrollView::deaccelerateScrolling);
    }
    // Also clears m_isDragging, which would otherwise end the glide at its first call.
    forgetTouch(touch);
    // Two fingers may have left the container beyond its edge.
    if (!isGliding && m_activeTouches.empty()) {
        relocateContainer(true);
    }
}

// A cancelled drag doesn't glide; it only settles inside the bounds.
void ZoomScrollView::ccTouchCancelled(Touch* touch) {
    const bool wasDragged = m_isDragging && m_isTouchMoved;
    forgetTouch(touch);
    if (wasDragged && m_activeTouches.empty()) {
        relocateContainer(true);
    }
}

void ZoomScrollView::forgetTouch(Touch* touch) {
    std::erase(m_activeTouches, touch);
    // The flags last until no finger is left. After a pinch m_isDragging is false, so the
    // remaining finger doesn't drag.
    if (m_activeTouches.empty()) {
        m_isDragging = false;
        m_isTouchMoved = false;
    }
}

void ZoomScrollView::forgetTouches() {
    m_activeTouches.clear();
    m_isDragging = false;
    m_isTouchMoved = false;
}

void ZoomScrollView::visit() {
    if (!m_isClippingToBounds) {
        Layer::visit();
    } else if (isVisible()) {
        // The scope lasts through the drawing below, which limits the children to the view's
        // rectangle.
        const ScissorScope scissor(getViewRect());
        Layer::visit();
    }
}

}  // namespace engine
