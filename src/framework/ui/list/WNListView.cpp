#include "framework/ui/list/WNListView.h"

#include <algorithm>
#include <cmath>

using engine::Point;
using engine::Rect;
using engine::Ref;
using engine::Size;
using engine::Touch;

namespace lussetApp::ui {

WNListView* WNListView::createVertical(const Size& viewSize, bool isLoop) {
    return engine::make<WNListView>(viewSize, WNScrollView::VERTICAL, 1u, isLoop);
}

WNListView* WNListView::createHorizontal(const Size& viewSize, bool isLoop) {
    return engine::make<WNListView>(viewSize, WNScrollView::HORIZONTAL, 1u, isLoop);
}

WNListView* WNListView::createMultiColumn(const Size& viewSize, unsigned columns) {
    return engine::make<WNListView>(viewSize, WNScrollView::VERTICAL, columns, false);
}

WNListView* WNListView::createMultiRow(const Size& viewSize, unsigned rows) {
    return engine::make<WNListView>(viewSize, WNScrollView::HORIZONTAL, rows, false);
}

bool WNListView::init(const Size& viewSize, WNScrollView::DIRECTION direction, unsigned lanes,
                      bool isLoop) {
    if (!ScrolledItems::init(viewSize, direction)) {
        return false;
    }
    m_lanes = std::max(lanes, 1u);
    m_isLoop = isLoop;
    getScrollView()->setBounceEnabled(!isLoop);
    return true;
}

void WNListView::setSpaces(const Spaces& spaces) {
    m_spaces = spaces;
    relocate();
}

// ---- items ----

WNListViewItem* WNListView::addItem(Node* node) {
    const auto item = Ref<WNListViewItem>::adopt(new WNListViewItem(node));
    return addItem(item) ? item : nullptr;
}

bool WNListView::addItem(WNListViewItem* item) {
    if (!item || !item->getNode() ||
        std::find(m_items.begin(), m_items.end(), item) != m_items.end()) {
        return false;
    }
    m_items.emplace_back(item);
    if (m_isLoop || m_items.size() < 3) {
        relocate();
    } else {
        // The item before may have grown since it came.
        place(m_items.size() - 2);
        place(m_items.size() - 1);
        takeSize();
    }
    return true;
}

bool WNListView::removeItem(unsigned index) {
    return removeItem(getItem(index));
}

bool WNListView::removeItem(WNListViewItem* item) {
    const auto place = std::find(m_items.begin(), m_items.end(), item);
    if (!item || place == m_items.end()) {
        return false;
    }
    const Ref<WNListViewItem> kept = item;
    m_items.erase(place);
    detach(*item);
    relocate();
    return true;
}

void WNListView::clearListItem() {
    const auto items = std::exchange(m_items, {});
    for (WNListViewItem* item : items) {
        detach(*item);
    }
    relocate();
}

void WNListView::detach(WNListViewItem& item) {
    if (m_touchedItem == &item) {
        m_touchedItem = nullptr;
        forgetTouchedItem();
    }
    item.getNode()->removeFromParent();
}

WNListViewItem* WNListView::getItem(unsigned index) const {
    return index < m_items.size() ? m_items[index].get() : nullptr;
}

bool WNListView::showItem(unsigned index, bool isAnimated) {
    const WNListViewItem* item = getItem(index);
    return item && showBox(item->getBoundingBox(), isAnimated);
}

// ---- places ----

void WNListView::relocate() {
    m_end = {m_spaces.left, -m_spaces.top};
    for (size_t i = 0; i < m_items.size(); ++i) {
        place(i);
    }
    takeSize();
}

// Puts an item behind the one before it.
void WNListView::place(size_t index) {
    // The item's upper left corner.
    Point corner{m_spaces.left, -m_spaces.top};
    if (index > 0) {
        const Rect last = m_items[index - 1]->getBoundingBox();
        const bool isNewLine = index % m_lanes == 0;
        if (isNewLine != isVertical()) {
            corner.x = last.maxX() + m_spaces.column;
            corner.y = isNewLine ? corner.y : last.maxY();
        } else {
            corner.x = isNewLine ? corner.x : last.x;
            corner.y = last.minY() - m_spaces.row;
        }
    }
    WNListViewItem& item = *m_items[index];
    const Rect box = item.getBoundingBox();
    item.setIndex(static_cast<unsigned>(index));
    item.getNode()->setPosition(item.getNode()->getPosition() + corner -
                                Point{box.minX(), box.maxY()});
    m_end = {std::max(m_end.x, corner.x + box.width), std::min(m_end.y, corner.y - box.height)};
}

void WNListView::takeSize() {
    m_loopLength = isVertical() ? -m_end.y - m_spaces.top + m_spaces.row
                                : m_end.x - m_spaces.left + m_spaces.column;
    setItemsSize({m_end.x + m_spaces.right, m_spaces.bottom - m_end.y});
}

void WNListView::turnLoop() {
    if (!m_isLoop || m_loopLength <= 0) {
        return;
    }
    const Rect area = getVisibleArea();
    for (WNListViewItem* item : m_items) {
        const Rect box = item->getBoundingBox();
        const float place = isVertical() ? box.y - area.y : box.x - area.x;
        const float way = std::ceil(place / m_loopLength - 0.5f) * m_loopLength;
        if (way != 0) {
            const Point shift = isVertical() ? Point{0, way} : Point{way, 0};
            item->getNode()->setPosition(item->getNode()->getPosition() - shift);
        }
    }
}

void WNListView::updateVisibleItems() {
    if (!getParent()) {
        return;
    }
    const Rect seen = getVisibleArea();
    const Rect nearby(seen.x - seen.width, seen.y - seen.height, seen.width * 3, seen.height * 3);
    // Items may be removed meanwhile.
    for (size_t i = 0; i < m_items.size(); ++i) {
        const Ref<WNListViewItem> item = m_items[i];
        const bool isNear = nearby.intersects(item->getBoundingBox());
        if (isNear && !item->getNode()->getParent()) {
            getListItemContainer()->addChild(item->getNode());
            item->itemAdded(this);
        } else if (!isNear && item->getNode()->getParent()) {
            item->getNode()->removeFromParent(false);
            item->itemRemoved(this);
        }
    }
}

void WNListView::onEnter() {
    ScrolledItems::onEnter();
    updateVisibleItems();
}

void WNListView::scrollViewDidScroll(WNScrollView*) {
    turnLoop();
    updateVisibleItems();
}

// ---- touches ----

bool WNListView::touchItem(const Point& place) {
    const auto touched = std::find_if(m_items.begin(), m_items.end(), [&](WNListViewItem* item) {
        return item->getBoundingBox().contains(place);
    });
    m_touchedItem = touched == m_items.end() ? nullptr : touched->get();
    m_handledBy.clear();
    return m_touchedItem;
}

bool WNListView::mayMoveItem(Touch* touch) {
    const Ref<WNListViewItem> item = m_touchedItem;
    bool mayMove = item->itemTouchWillMove(this, touch);
    m_listeners.tell([&](WNListViewEventListener& listener) {
        WNListViewEventArgs args{touch, item};
        mayMove = (hasHandled(listener) || listener.itemTouchWillMove(this, &args)) && mayMove;
    });
    return mayMove;
}

bool WNListView::hasHandled(WNListViewEventListener& listener) const {
    return std::find(m_handledBy.begin(), m_handledBy.end(), &listener) != m_handledBy.end();
}

void WNListView::tellItemEvent(ItemEvent event, Touch* touch) {
    using Listener = WNListViewEventListener;
    using Item = WNListViewItem;
    // In the order of the events.
    static constexpr struct {
        void (Listener::*toListener)(WNListView*, WNListViewEventArgs*);
        void (Item::*toItem)(WNListView*, Touch*);
    } kCalls[] = {
        {&Listener::itemTouchBegan, &Item::itemTouchBegan},
        {&Listener::itemTouchMoved, &Item::itemTouchMoved},
        {&Listener::itemTouchCancelled, &Item::itemTouchCancelled},
        {&Listener::itemTouchEnded, &Item::itemTouchEnded},
        {&Listener::itemTouchSelected, &Item::itemTouchSelected},
        {&Listener::itemLongTouched, &Item::itemLongTouched},
    };
    const Ref<WNListViewItem> item = m_touchedItem;
    m_listeners.tell([&](Listener& listener) {
        WNListViewEventArgs args{touch, item};
        if (event == LongTouched || !hasHandled(listener)) {
            (listener.*kCalls[event].toListener)(this, &args);
        }
        if (args.handled) {
            m_handledBy.push_back(&listener);
        }
    });
    if (item == m_touchedItem) {
        (item->*kCalls[event].toItem)(this, touch);
    }
}

}  // namespace lussetApp::ui
