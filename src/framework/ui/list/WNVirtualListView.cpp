#include "framework/ui/list/WNVirtualListView.h"

#include <algorithm>

using engine::Point;
using engine::Rect;
using engine::Size;
using engine::Touch;

namespace lussetApp::ui {
namespace {

// In rows from the left, or in columns from the top; nothing without a direction.
std::vector<Rect> locateItems(const WNVirtualListViewLayoutParam& param) {
    const bool isVertical = param.direction == WNScrollView::VERTICAL;
    if (!isVertical && param.direction != WNScrollView::HORIZONTAL) {
        return {};
    }
    const unsigned lanes = std::max(isVertical ? param.columnCount : param.rowCount, 1u);
    const Size& size = param.itemSize;
    std::vector<Rect> places(param.itemCount);
    for (unsigned i = 0; i < param.itemCount; ++i) {
        const auto row = static_cast<float>(isVertical ? i / lanes : i % lanes);
        const auto column = static_cast<float>(isVertical ? i % lanes : i / lanes);
        places[i] = Rect({param.marginLeft + column * (size.width + param.columnSpacing),
                          -param.marginTop - row * (size.height + param.rowSpacing) - size.height},
                         size);
    }
    return places;
}

}  // namespace

WNVirtualListView* WNVirtualListView::create(
    const Size& viewSize, unsigned holderCount, const WNVirtualListViewLayoutParam& param,
    const WeakPointer<WNVirtualListViewEventListener>& listener) {
    std::vector<Rect> places = locateItems(param);
    Size content{param.marginLeft, param.marginTop};
    for (const Rect& place : places) {
        content = {std::max(content.width, place.maxX()), std::max(content.height, -place.minY())};
    }
    content = {content.width + param.marginRight, content.height + param.marginBottom};
    return engine::make<WNVirtualListView>(viewSize, param.direction, holderCount,
                                           std::move(places), content, listener);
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
        // Two items in view would share a holder.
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
