/*
 * Places items by angle on an arch or ellipse and turns them by finger or animation. One angle,
 * m_turn, moves them together; placeItems derives position, scale and drawing order from it.
 * turnTo sets the current index and the angle that brings it to the front, at once or through
 * update. A touch stops a running turn and shifts the angle directly; its end or cancellation
 * calls turnTo again, so that an item comes to rest in front.
 */
#include "ui/scroll/LTArchListView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Touch.h"

using engine::Node;
using engine::Point;
using engine::Rect;

namespace {

// Straight down, where the sine is -1: the lowest point of the ellipse. The arch flips the height,
// which makes it the top.
constexpr float kFront = 270;
constexpr float kTapTolerance = 10;

// Of the radius, what a finger must cover to turn by one item.
constexpr float kSwipeShare = 1 / 1.5f;

float radians(float degrees) {
    return degrees * std::numbers::pi_v<float> / 180;
}

// The same direction, from 0 to the cycle.
float within(float degrees, float cycle) {
    // fmod keeps the sign, so a negative rest is lifted by one cycle: -60 in a cycle of 180
    // becomes 120.
    const float rest = std::fmod(degrees, cycle);
    return rest < 0 ? rest + cycle : rest;
}

}  // namespace

LTArchListView* LTArchListView::create(const engine::Size& size, const ArchShape& shape) {
    return engine::make<LTArchListView>(size, shape);
}

bool LTArchListView::init(const engine::Size& size, const ArchShape& shape) {
    if (!Layer::init()) {
        return false;
    }
    m_shape = shape;
    setContentSize(size);
    setAnchorIgnored(false);
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    return true;
}

void LTArchListView::addItem(Node* item) {
    addChild(item);
    m_items.push_back(item);
    // Another item narrows the interval, so the earlier ones have to move as well. This also ends
    // a turn that is running.
    turnTo(m_index, false);
}

// ---- places -------------------------------------------------------------------------------------

float LTArchListView::itemInterval() const {
    return (m_shape.isCircle ? 360.0f : 180.0f) / static_cast<float>(m_items.size());
}

void LTArchListView::placeItems() {
    const Point center{getContentSize().width / 2, getContentSize().height / 2};
    for (size_t i = 0; i < m_items.size(); ++i) {
        float place = m_turn + kFront + static_cast<float>(i) * itemInterval();
        if (!m_shape.isCircle) {
            // An arch uses just the half from 180 to 360, so an item that leaves at one end comes
            // in at the other. With three items and no turn they stand at 270, 330 and 210; the
            // one at 330 is a third of the way to the front and gets scale 0.73 by default.
            place = within(place, 180) + 180;
            const float front = 1 - std::abs(kFront - place) / 90;
            m_items[i]->setScale(std::lerp(m_shape.sideScale, m_shape.frontScale, front));
        }
        const float height = std::sin(radians(place));
        m_items[i]->setPosition(center +
                                Point{m_shape.rateX * std::cos(radians(place)),
                                      m_shape.rateY * (m_shape.isCircle ? height : -1 - height)} *
                                    m_shape.radius);
    }
    std::vector<Node*> fromBack = m_items;
    // On the ellipse lower items are nearer, on the arch higher ones. Items of equal height keep
    // their order in the list.
    std::stable_sort(fromBack.begin(), fromBack.end(), [this](const Node* a, const Node* b) {
        return m_shape.isCircle ? a->getPositionY() > b->getPositionY()
                                : a->getPositionY() < b->getPositionY();
    });
    for (size_t i = 0; i < fromBack.size(); ++i) {
        reorderChild(fromBack[i], static_cast<int>(i));
    }
    m_listeners.tell([&](auto& listener) { listener.reorderdZOrder(this, fromBack); });
}

bool LTArchListView::turnTo(size_t index, bool isAnimated) {
    if (index >= m_items.size()) {
        return false;
    }
    const float cycle = m_shape.isCircle ? 360 : 180;
    // Turning back by the item's own offset brings it to the front: item 1 of three on an arch
    // needs -60, which is 120.
    const float target = within(-static_cast<float>(index) * itemInterval(), cycle);
    m_turnStart = m_turn;
    m_turnWay = target - m_turn;
    // Takes the shorter way round: from 0 to 120 in a cycle of 180 it goes -60 instead.
    if (std::abs(m_turnWay) > cycle / 2) {
        m_turnWay -= std::copysign(cycle, m_turnWay);
    }
    m_turnTime = 0;
    m_isTurning = isAnimated;
    if (isAnimated) {
        scheduleUpdate();
    } else {
        unscheduleUpdate();
        m_turn = target;
        placeItems();
    }
    // The index changes before an animated turn has begun, and listeners hear of it then, not on
    // arrival. Turning back to the same item tells them nothing.
    const size_t previous = std::exchange(m_index, index);
    if (previous != index) {
        m_listeners.tell(
            [&](auto& listener) { listener.topItemIndexChanged(this, previous, index); });
    }
    return true;
}

void LTArchListView::turnBy(int items) {
    const int count = static_cast<int>(m_items.size());
    // The count is added so that a step back from item 0 doesn't go negative: with three items it
    // gives 2.
    turnTo(static_cast<size_t>((static_cast<int>(m_index) + items + count) % count), true);
}

void LTArchListView::update(float dt) {
    const float duration = m_shape.isCircle ? 0.5f : 0.15f;
    m_turnTime += dt;
    if (m_turnTime >= duration) {
        // Lands exactly on the target, whatever the last frame's length, and stops the updates.
        turnTo(m_index, false);
        return;
    }
    const float cycle = m_shape.isCircle ? 360 : 180;
    // Fast at first, then slower: after half the time, about 0.71 of the way is done.
    m_turn = within(m_turnStart + m_turnWay * std::sin(radians(90 * m_turnTime / duration)), cycle);
    placeItems();
}

// ---- touches ------------------------------------------------------------------------------------

void LTArchListView::tell(Event event) {
    m_listeners.tell([&](auto& listener) { (listener.*event)(this); });
}

Rect LTArchListView::rectInWorld() const {
    return getNodeToWorldTransform().apply(Rect({}, getContentSize()));
}

bool LTArchListView::ccTouchBegan(engine::Touch* touch) {
    const Rect rect = rectInWorld();
    const Rect wide(rect.x - m_touchMargin.width, rect.y - m_touchMargin.height,
                    rect.width + 2 * m_touchMargin.width, rect.height + 2 * m_touchMargin.height);
    if (m_items.empty() || !isVisibleInTree() || !wide.contains(touch->getLocation())) {
        return false;
    }
    m_isTouched = true;
    // Remembered for the end of the touch: a tap beside an arch that merely stopped a turn must
    // not step further.
    m_wasTurning = std::exchange(m_isTurning, false);
    unscheduleUpdate();
    tell(&LTArchListViewEventListener::archViewTouchBegan);
    return true;
}

void LTArchListView::ccTouchMoved(engine::Touch* touch) {
    if (m_items.size() > 1) {
        const float cycle = m_shape.isCircle ? 360 : 180;
        // The more items, the slower they follow: 30 points turn three items by 10 degrees.
        m_turn = within(m_turn + touch->getDelta().x / static_cast<float>(m_items.size()), cycle);
        placeItems();
        tell(&LTArchListViewEventListener::archViewTouchMoved);
    }
}

void LTArchListView::ccTouchEnded(engine::Touch* touch) {
    m_isTouched = false;
    const Point place = touch->getLocation();
    const Point way = place - touch->getStartLocation();
    const Rect rect = rectInWorld();
    const bool isTap = std::abs(way.x) <= kTapTolerance && std::abs(way.y) <= kTapTolerance;
    // On an ellipse a tap in the margin selects too; on an arch it steps towards that side.
    const bool isSelection = isTap && (m_shape.isCircle || rect.contains(place));
    int items = 0;
    if (isTap && !isSelection && !m_wasTurning) {
        // A swipe counts from its starting point: with radius 150 and the usual rate it must cover
        // more than 100 points. To the left leads to the next item.
        items = place.x > rect.maxX() ? 1 : -1;
    } else if (!isTap && std::abs(way.x) > m_shape.radius * kSwipeShare * m_swipeRate) {
        items = way.x < 0 ? 1 : -1;
    }
    // Needed for 0 as well, since it brings the items back from where the finger left them.
    turnBy(items);
    tell(&LTArchListViewEventListener::archViewTouchEnded);
    if (isSelection) {
        tell(&LTArchListViewEventListener::archViewTouchSelected);
    }
}

void LTArchListView::cancel() {
    m_isTouched = false;
    turnTo(m_index, true);
    tell(&LTArchListViewEventListener::archViewTouchCancelled);
}

void LTArchListView::forgetTouches() {
    if (m_isTouched) {
        cancel();
    }
}
