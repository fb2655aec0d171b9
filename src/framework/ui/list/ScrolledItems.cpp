/*
 * Puts a list of items into a WNScrollView and turns its touches into item events. Items live in
 * m_itemContainer, whose origin is kept at the top of the content, so they lie at negative y;
 * setItemsSize, showBox and getVisibleArea all convert between that and the scroll offset. A touch
 * that touchItem accepts gives Began, then Moved and perhaps LongTouched, and at last Ended or
 * Cancelled. Selected can follow Ended.
 */
#include "framework/ui/list/ScrolledItems.h"

#include <algorithm>
#include <cmath>

using engine::Point;
using engine::Rect;
using engine::Size;
using engine::Touch;

namespace lussetApp::ui {
namespace {

// After a selection, so that a trembling finger selects once.
constexpr float kSelectionPause = 1.0f / 30;

// A finger that ends this near to its start selects, and a long touch stays this near.
bool isNearStart(const Touch& touch) {
    // The axes are tested apart: a way of 10 by 10 is still near, one of 11 by 0 is not.
    constexpr float kTolerance = 10;
    const Point way = touch.getLocation() - touch.getStartLocation();
    return std::abs(way.x) <= kTolerance && std::abs(way.y) <= kTolerance;
}

}  // namespace

bool ScrolledItems::init(const Size& viewSize, WNScrollView::DIRECTION direction) {
    if (!Layer::init()) {
        return false;
    }
    setContentSize(viewSize);
    m_scrollView = WNScrollView::create(viewSize);
    m_scrollView->setDirection(direction);
    m_scrollView->buildScrollView();
    m_scrollView->registerEventHandler(this);
    addChild(m_scrollView);
    m_itemContainer = Layer::create();
    m_itemContainer->setPosition({0, viewSize.height});
    m_scrollView->getContainer()->addChild(m_itemContainer);
    return true;
}

// ---- place ----

void ScrolledItems::setItemsSize(const Size& size) {
    Node* container = m_scrollView->getContainer();
    const Point offset = m_scrollView->getOffset();
    // The distance from the top is kept, as the largest offset changes with the height. At offset
    // 80 of 100 it is 20; if the largest becomes 300, the target is 280. It has to be read before
    // the container gets its new size.
    const float fromTop = m_scrollView->getMaxOffset().y - offset.y;
    const Size whole{std::max(size.width, getContentSize().width),
                     std::max(size.height, getContentSize().height)};
    const float growth = whole.height - container->getContentSize().height;
    const bool isSmaller = growth < 0 || whole.width < container->getContentSize().width;
    container->setContentSize(whole);
    m_itemContainer->setContentSize(whole);
    m_itemContainer->setPosition({0, whole.height});
    // Content on its way goes on from where it is seen.
    const bool isSentOn = isMoving() && growth != 0;
    if (isSentOn) {
        // The item container has just moved by growth within the container; moving the container
        // back by as much leaves the items where they were on the screen.
        container->setPositionY(container->getPositionY() - growth);
    }
    const Point most = m_scrollView->getMaxOffset();
    Point target{offset.x, most.y - fromTop};
    // What is left must not lie outside the view. A loop has no ends.
    if (isSmaller && m_scrollView->isBounceEnabled()) {
        target = {std::clamp(target.x, 0.0f, most.x), std::clamp(target.y, 0.0f, most.y)};
    }
    m_scrollView->updateContainerPosition(target, isSentOn);
}

bool ScrolledItems::showBox(const Rect& box, bool isAnimated) {
    Point offset = m_scrollView->getOffset();
    const Point most = m_scrollView->getMaxOffset();
    if (m_scrollView->getDirection() == WNScrollView::VERTICAL) {
        // Brings the box's upper edge to the top of the view: with a largest offset of 300, a box
        // whose maxY is -50 gives 250. One at -350 would give -50, which the clamp below raises to
        // 0.
        offset.y = most.y + box.maxY();
    } else {
        offset.x = box.x;
    }
    if (m_scrollView->isBounceEnabled()) {
        offset = {std::clamp(offset.x, 0.0f, most.x), std::clamp(offset.y, 0.0f, most.y)};
    }
    return m_scrollView->updateContainerPosition(offset, isAnimated);
}

Rect ScrolledItems::getVisibleArea() const {
    // The sum is where the items' origin lies in the view; negated, it is the view's corner as the
    // items see it. For -200 and 300 the area starts at y -100.
    const Point origin =
        m_scrollView->getContainer()->getPosition() + m_itemContainer->getPosition();
    return Rect(-origin, getContentSize());
}

// ---- touches ----

void ScrolledItems::setTouchPriority(int priority) {
    Layer::setTouchPriority(priority);
    m_scrollView->setTouchMode(engine::TouchMode::OneByOne);
    m_scrollView->setTouchPriority(priority);
}

void ScrolledItems::onEnter() {
    Layer::onEnter();
    // Lifts a pause that scrollViewTouchEnded may have begun before the layer left the screen.
    m_maySelect = true;
}

void ScrolledItems::scrollViewTouchBegan(Touch* touch) {
    // Kept for longTouch, whose timer brings no touch along; endTouch clears it together with the
    // timer.
    m_touch = touch;
    m_isSteady = true;
    m_isItemTouched = touchItem(m_itemContainer->convertTouchToNodeSpace(touch));
    if (!m_isItemTouched) {
        return;
    }
    if (m_longTouchInterval > 0) {
        // Drops a timer that still waits, so that the interval counts from this touch.
        unschedule(&ScrolledItems::longTouch);
        scheduleOnce(&ScrolledItems::longTouch, m_longTouchInterval);
    }
    tellItemEvent(Began, touch);
}

// A touch beside the items may always scroll; on an item, mayMoveItem decides.
bool ScrolledItems::scrollViewTouchWillMove(Touch* touch) {
    return !m_isItemTouched || mayMoveItem(touch);
}

void ScrolledItems::scrollViewTouchMoved(Touch* touch) {
    if (m_isItemTouched) {
        // Once the finger has strayed, coming back doesn't make the touch steady again, so no long
        // touch follows. Selection looks only at where the finger ends.
        m_isSteady = m_isSteady && isNearStart(*touch);
        tellItemEvent(Moved, touch);
    }
}

void ScrolledItems::longTouch(float) {
    if (m_isItemTouched && m_isSteady) {
        tellItemEvent(LongTouched, m_touch);
    }
}

void ScrolledItems::scrollViewTouchEnded(Touch* touch) {
    endTouch(Ended, touch);
    // Ended has been told by now, and its handler may have taken this layer off the screen, so
    // isRunning is asked afterwards.
    if (m_isItemTouched && m_maySelect && isNearStart(*touch) && isRunning()) {
        m_maySelect = false;
        scheduleOnce(&ScrolledItems::allowSelection, kSelectionPause);
        tellItemEvent(Selected, touch);
    }
    m_isItemTouched = false;
}

void ScrolledItems::scrollViewTouchCancelled(Touch* touch) {
    endTouch(Cancelled, touch);
    m_isItemTouched = false;
}

void ScrolledItems::scrollViewTouchForceCancelled() {
    // No touch is at hand here, so whoever handles Cancelled must expect null.
    endTouch(Cancelled, nullptr);
    m_isItemTouched = false;
}

// Callers reset m_isItemTouched only after this, because the test below still needs it.
void ScrolledItems::endTouch(ItemEvent event, Touch* touch) {
    unschedule(&ScrolledItems::longTouch);
    m_touch = nullptr;
    if (m_isItemTouched) {
        tellItemEvent(event, touch);
    }
}

}  // namespace lussetApp::ui
