#include "framework/ui/list/WNVirtualListView.h"

#include <algorithm>

using engine::Point;
using engine::Rect;
using engine::Size;
using engine::Touch;

namespace lussetApp::ui {
namespace {

struct Places {
    std::vector<Rect> items;
    // Upper edges of what stands between the rows.
    std::vector<float> inserts;
    Size content;
};

Places emptyPlaces(const WNVirtualListViewLayoutParam& param) {
    return {{}, {}, {param.marginLeft, param.marginTop}};
}

// Places the items in rows from the left.
Places locateRows(const WNVirtualListViewLayoutParam& param) {
    const unsigned columns = std::max(param.columnCount, 1u);
    Places places = emptyPlaces(param);
    places.inserts.resize(param.insertSprites.size());
    float y = -param.marginTop;
    float x = param.marginLeft;
    float rowHeight = 0;
    unsigned column = 0;
    const auto endRow = [&] {
        if (column > 0) {
            y -= rowHeight + param.rowSpacing;
            x = param.marginLeft;
            rowHeight = 0;
            column = 0;
        }
    };
    const auto insertBefore = [&](const auto& isMeant) {
        for (size_t i = 0; i < param.insertSprites.size(); ++i) {
            const auto& insert = param.insertSprites[i];
            if (isMeant(insert.insertIndex)) {
                endRow();
                places.inserts[i] = y - insert.marginTop;
                y = places.inserts[i] - insert.node->getContentSize().height - insert.marginBottom;
            }
        }
    };
    for (unsigned i = 0; i < param.itemCount; ++i) {
        insertBefore([i](unsigned index) { return index == i; });
        const Size& size = i < param.itemSizes.size() ? param.itemSizes[i] : param.itemSize;
        places.items.emplace_back(Point{x, y - size.height}, size);
        places.content.width = std::max(places.content.width, x + size.width);
        x += size.width + param.columnSpacing;
        rowHeight = std::max(rowHeight, size.height);
        if (++column == columns) {
            endRow();
        }
    }
    endRow();
    // The last row has no spacing below it.
    y += places.items.empty() ? 0 : param.rowSpacing;
    insertBefore([&](unsigned index) { return index >= param.itemCount; });
    places.content.height = -y;
    return places;
}

// Places the items in columns from the top.
Places locateColumns(const WNVirtualListViewLayoutParam& param) {
    const unsigned rows = std::max(param.rowCount, 1u);
    const Size& size = param.itemSize;
    Places places = emptyPlaces(param);
    for (unsigned i = 0; i < param.itemCount; ++i) {
        const auto row = static_cast<float>(i % rows);
        const auto column = static_cast<float>(i / rows);
        const Rect& place = places.items.emplace_back(
            Point{param.marginLeft + column * (size.width + param.columnSpacing),
                  -param.marginTop - row * (size.height + param.rowSpacing) - size.height},
            size);
        places.content = {place.maxX(), std::max(places.content.height, -place.minY())};
    }
    return places;
}

}  // namespace

WNVirtualListView* WNVirtualListView::create(
    const Size& viewSize, unsigned holderCount, const WNVirtualListViewLayoutParam& param,
    const WeakPointer<WNVirtualListViewEventListener>& listener) {
    const bool isVertical = param.direction == WNScrollView::VERTICAL;
    const bool isHorizontal = param.direction == WNScrollView::HORIZONTAL;
    Places places = isVertical     ? locateRows(param)
                    : isHorizontal ? locateColumns(param)
                                   : emptyPlaces(param);
    auto* view = engine::make<WNVirtualListView>(
        viewSize, param.direction, holderCount, std::move(places.items),
        Size{places.content.width + param.marginRight, places.content.height + param.marginBottom},
        listener);
    for (size_t i = 0; i < places.inserts.size(); ++i) {
        const auto& insert = param.insertSprites[i];
        const float side = insert.align == insert.LEFT    ? 0
                           : insert.align == insert.RIGHT ? 1
                                                          : 0.5f;
        insert.node->setAnchorPoint({side, 1});
        insert.node->setPosition({side * viewSize.width, places.inserts[i]});
        view->getListItemContainer()->addChild(insert.node);
    }
    return view;
}

bool WNVirtualListView::init(const Size& viewSize, WNScrollView::DIRECTION direction,
                             unsigned holderCount, std::vector<Rect> places,
                             const Size& contentSize,
                             const WeakPointer<WNVirtualListViewEventListener>& listener) {
    if (!ScrolledItems::init(viewSize, direction)) {
        return false;
    }
    setLongTouchInterval(1);
    m_places = std::move(places);
    setItemsSize(contentSize);
    m_listener = listener;
    addHolders(holderCount);
    return true;
}

void WNVirtualListView::addHolders(size_t count) {
    for (size_t i = 0; i < count; ++i) {
        m_holders.push_back({Node::create()});
        getListItemContainer()->addChild(m_holders.back().node);
    }
}

// ---- what is in view ----

void WNVirtualListView::updateVisibleItems() {
    if (!getParent() || m_holders.empty()) {
        return;
    }
    const Rect seen = getVisibleArea();
    const bool isVertical = getScrollView()->getDirection() == WNScrollView::VERTICAL;
    const auto begin = m_places.begin();
    const auto first = std::partition_point(begin, m_places.end(), [&](const Rect& place) {
        return isVertical ? place.minY() > seen.maxY() : place.maxX() < seen.minX();
    });
    const auto last = std::partition_point(first, m_places.end(), [&](const Rect& place) {
        return isVertical ? place.maxY() >= seen.minY() : place.minX() <= seen.maxX();
    });
    const int from = static_cast<int>(first - begin);
    const int to = static_cast<int>(last - begin);
    const size_t needed = to - from;
    if (needed > m_holders.size()) {
        // Else two items in view would share a holder.
        addHolders(needed - m_holders.size());
        for (Holder& holder : m_holders) {
            holder.index = INVALID_ITEM_INDEX;
        }
    }
    for (Holder& holder : m_holders) {
        if (holder.index < from || holder.index >= to) {
            holder.index = INVALID_ITEM_INDEX;
            holder.node->setVisible(false);
        }
    }
    for (int i = from; i < to; ++i) {
        Holder& holder = m_holders[i % m_holders.size()];
        if (holder.index != i) {
            holder.index = i;
            holder.node->setVisible(true);
            holder.node->setPosition(m_places[i].origin());
            holder.node->setTag(i);
            if (m_listener) {
                m_listener->reuquestedShowItem(this, i, holder.node);
            }
        }
    }
}

void WNVirtualListView::showItem(unsigned index, bool isAnimated) {
    if (index < m_places.size()) {
        showBox(m_places[index], isAnimated);
    }
}

int WNVirtualListView::indexAt(const Point& place) const {
    int found = INVALID_ITEM_INDEX;
    for (const Holder& holder : m_holders) {
        const bool isHit =
            holder.index != INVALID_ITEM_INDEX && m_places[holder.index].contains(place);
        if (isHit && (found == INVALID_ITEM_INDEX || holder.index < found)) {
            found = holder.index;
        }
    }
    return found;
}

int WNVirtualListView::getTouchedItemIndex(const Point& place) const {
    return indexAt(getListItemContainer()->convertToNodeSpace(place));
}

void WNVirtualListView::scrollViewDidScroll(WNScrollView* view) {
    updateVisibleItems();
    if (m_listener) {
        m_listener->listViewDidScroll(this, view);
    }
}

void WNVirtualListView::scrollViewSlideBegan(WNScrollView* view) {
    if (m_listener) {
        m_listener->scrollViewSlideBegan(this, view);
    }
}

void WNVirtualListView::scrollViewSlideEnded(WNScrollView* view) {
    if (m_listener) {
        m_listener->scrollViewSlideEnded(this, view);
    }
}

// ---- touches ----

void WNVirtualListView::tellOutside(
    void (WNVirtualListViewEventListener::*event)(WNVirtualListView*, Touch*), Touch* touch) {
    if (m_touchedIndex == INVALID_ITEM_INDEX && m_listener) {
        (m_listener.get()->*event)(this, touch);
    }
}

void WNVirtualListView::scrollViewTouchBegan(Touch* touch) {
    ScrolledItems::scrollViewTouchBegan(touch);
    tellOutside(&WNVirtualListViewEventListener::itemOutTouchBegan, touch);
}

void WNVirtualListView::scrollViewTouchCancelled(Touch* touch) {
    ScrolledItems::scrollViewTouchCancelled(touch);
    tellOutside(&WNVirtualListViewEventListener::itemOutTouchCancelled, touch);
}

void WNVirtualListView::scrollViewTouchEnded(Touch* touch) {
    ScrolledItems::scrollViewTouchEnded(touch);
    tellOutside(&WNVirtualListViewEventListener::itemOutTouchEnded, touch);
}

void WNVirtualListView::scrollViewTouchForceCancelled() {
    ScrolledItems::scrollViewTouchForceCancelled();
    tellOutside(&WNVirtualListViewEventListener::itemOutTouchCancelled, nullptr);
}

bool WNVirtualListView::touchItem(const Point& place) {
    m_touchedIndex = indexAt(place);
    m_isHandled = false;
    return m_touchedIndex != INVALID_ITEM_INDEX;
}

bool WNVirtualListView::mayMoveItem(Touch* touch) {
    WNVirtualListViewEventArgs args{touch, m_touchedIndex};
    return !m_listener || m_listener->itemTouchWillMove(this, &args);
}

void WNVirtualListView::tellItemEvent(ItemEvent event, Touch* touch) {
    using Listener = WNVirtualListViewEventListener;
    // In the order of the events.
    static constexpr void (Listener::*kCalls[])(WNVirtualListView*, WNVirtualListViewEventArgs*) = {
        &Listener::itemTouchBegan, &Listener::itemTouchMoved,    &Listener::itemTouchCancelled,
        &Listener::itemTouchEnded, &Listener::itemTouchSelected, &Listener::itemLongTouched,
    };
    Listener* listener = m_listener.get();
    if (listener && (!m_isHandled || !touch)) {
        WNVirtualListViewEventArgs args{touch, m_touchedIndex};
        (listener->*kCalls[event])(this, &args);
        m_isHandled = args.handled;
    }
}

}  // namespace lussetApp::ui
