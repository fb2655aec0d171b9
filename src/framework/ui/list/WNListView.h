#pragma once

#include <vector>

#include "framework/ui/list/ScrolledItems.h"
#include "framework/ui/list/WNListViewEventListener.h"
#include "framework/ui/list/WNListViewItem.h"

namespace lussetApp::ui {

// A scrolling list of nodes of any size. For long lists of equal items see WNVirtualListView.
class WNListView : public ScrolledItems {
public:
    // Around the items and between them, in points.
    struct Spaces {
        float row = 0;
        float column = 0;
        float top = 0;
        float left = 0;
        float right = 0;
        float bottom = 0;
    };

    // From top to bottom, or from left to right. A loop has no ends: after the last item comes the
    // first again.
    static WNListView* createVertical(const engine::Size& viewSize, bool isLoop = false);
    static WNListView* createHorizontal(const engine::Size& viewSize, bool isLoop = false);
    // In rows of so many columns that scroll vertically, or in columns of so many rows that scroll
    // horizontally. The items are equally large.
    static WNListView* createMultiColumn(const engine::Size& viewSize, unsigned columns);
    static WNListView* createMultiRow(const engine::Size& viewSize, unsigned rows);

    bool init(const engine::Size& viewSize, WNScrollView::DIRECTION direction, unsigned lanes,
              bool isLoop);
    using ScrolledItems::init;

    void setSpaces(const Spaces& spaces);
    void registerEventListener(const WeakPointer<WNListViewEventListener>& listener) {
        m_listeners.add(listener);
    }

    // Null for a node that isn't there, false for an item that is in the list already.
    WNListViewItem* addItem(engine::Node* node);
    bool addItem(WNListViewItem* item);
    bool removeItem(unsigned index);
    bool removeItem(WNListViewItem* item);
    void clearListItem();

    // Null out of range.
    WNListViewItem* getItem(unsigned index) const;
    const std::vector<engine::Ref<WNListViewItem>>& getItems() const { return m_items; }
    // Brings the item to the upper or left edge.
    bool showItem(unsigned index, bool isAnimated);

    void onEnter() override;
    void scrollViewDidScroll(WNScrollView* view) override;

protected:
    bool touchItem(const engine::Point& place) override;
    bool mayMoveItem(engine::Touch* touch) override;
    void tellItemEvent(ItemEvent event, engine::Touch* touch) override;

private:
    void relocate();
    void place(size_t index);
    void takeSize();
    // Moves items of a loop that are far to one side round to the other.
    void turnLoop();
    // Only what lies near the view has its node in the scene.
    void updateVisibleItems();
    void detach(WNListViewItem& item);
    bool hasHandled(WNListViewEventListener& listener) const;

    bool isVertical() const { return getScrollView()->getDirection() == WNScrollView::VERTICAL; }

    std::vector<engine::Ref<WNListViewItem>> m_items;
    Spaces m_spaces;
    // How many items stand side by side.
    unsigned m_lanes = 1;
    bool m_isLoop = false;
    float m_loopLength = 0;
    // The corner of all items that lies farthest.
    engine::Point m_end;

    engine::Ref<WNListViewItem> m_touchedItem;
    ListenerList<WNListViewEventListener> m_listeners;
    // Who has handled the current touch.
    std::vector<WNListViewEventListener*> m_handledBy;
};

}  // namespace lussetApp::ui
