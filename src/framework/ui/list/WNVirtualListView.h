#pragma once

#include <vector>

#include "framework/ui/list/ScrolledItems.h"

namespace lussetApp::ui {

class WNVirtualListView;

// How the items of a virtual list stand.
struct WNVirtualListViewLayoutParam {
    // A node of its own between two rows of a vertical list, such as a caption.
    struct InsertSprite {
        enum Align { CENTER, LEFT, RIGHT };

        // The node begins a new row with that item. Past the last one it stands below all.
        unsigned insertIndex = 0;
        engine::Node* node = nullptr;
        float marginTop = 0;
        float marginBottom = 0;
        Align align = CENTER;
    };

    // Vertical: in rows of columnCount items. Horizontal: in columns of rowCount items. 0 is 1.
    WNScrollView::DIRECTION direction = WNScrollView::NONE;
    float rowSpacing = 0;
    float columnSpacing = 0;
    unsigned itemCount = 0;
    engine::Size itemSize;
    // Of each item, for a vertical list in which they differ.
    std::vector<engine::Size> itemSizes;
    unsigned rowCount = 0;
    unsigned columnCount = 0;
    float marginLeft = 0;
    float marginRight = 0;
    float marginTop = 0;
    float marginBottom = 0;
    std::vector<InsertSprite> insertSprites;
};

struct WNVirtualListViewEventArgs {
    // Null when the scroll view gave it up.
    engine::Touch* touch;
    int itemIndex;
    // A listener that sets it hears no more of this touch, unless that is given up.
    bool handled = false;
};

// Gives a virtual list its contents and follows it.
class WNVirtualListViewEventListener {
public:
    virtual ~WNVirtualListViewEventListener() = default;

    // The item comes into view. The holder may still have the content of another one; its origin is
    // the item's lower left corner.
    virtual void reuquestedShowItem(WNVirtualListView* view, unsigned index,
                                    engine::Node* holder) = 0;

    virtual void listViewDidScroll(WNVirtualListView* view, WNScrollView* scrollView) {}
    virtual void itemTouchBegan(WNVirtualListView* view, WNVirtualListViewEventArgs* args) {}
    // False holds the content for this move.
    virtual bool itemTouchWillMove(WNVirtualListView* view, WNVirtualListViewEventArgs* args) {
        return true;
    }
    virtual void itemTouchMoved(WNVirtualListView* view, WNVirtualListViewEventArgs* args) {}
    virtual void itemTouchCancelled(WNVirtualListView* view, WNVirtualListViewEventArgs* args) {}
    virtual void itemTouchEnded(WNVirtualListView* view, WNVirtualListViewEventArgs* args) {}
    // After the end of a touch that was a tap.
    virtual void itemTouchSelected(WNVirtualListView* view, WNVirtualListViewEventArgs* args) {}
    virtual void itemLongTouched(WNVirtualListView* view, WNVirtualListViewEventArgs* args) {}

    // Touches beside the items, as on what stands between the rows.
    virtual void itemOutTouchBegan(WNVirtualListView* view, engine::Touch* touch) {}
    // The touch is null when the scroll view gave it up.
    virtual void itemOutTouchCancelled(WNVirtualListView* view, engine::Touch* touch) {}
    virtual void itemOutTouchEnded(WNVirtualListView* view, engine::Touch* touch) {}

    // The content moves by itself.
    virtual void scrollViewSlideBegan(WNVirtualListView* view, WNScrollView* scrollView) {}
    virtual void scrollViewSlideEnded(WNVirtualListView* view, WNScrollView* scrollView) {}
};

// A list of any length over a few nodes, the holders: a listener fills one whenever an item comes
// into view. Call start() once the list is in its parent. Other data need a new list.
class WNVirtualListView : public ScrolledItems {
public:
    static constexpr int INVALID_ITEM_INDEX = -1;

    static WNVirtualListView* create(const engine::Size& viewSize, unsigned holderCount,
                                     const WNVirtualListViewLayoutParam& param,
                                     const WeakPointer<WNVirtualListViewEventListener>& listener);

    void start() { updateVisibleItems(); }
    void updateVisibleItems();
    // Brings the item to the upper or left edge.
    void showItem(unsigned index, bool isAnimated = false);
    // Finds an item among those in view; the place is on the screen.
    int getTouchedItemIndex(const engine::Point& place) const;

    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchCancelled(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;
    void scrollViewTouchForceCancelled() override;
    void scrollViewDidScroll(WNScrollView* view) override;
    void scrollViewSlideBegan(WNScrollView* view) override;
    void scrollViewSlideEnded(WNScrollView* view) override;

    // For lists with places of their own. Along the direction no item lies before the one ahead of
    // it; a place is that of the lower left corner, from the content's upper left one.
    bool init(const engine::Size& viewSize, WNScrollView::DIRECTION direction, unsigned holderCount,
              std::vector<engine::Rect> places, const engine::Size& contentSize,
              const WeakPointer<WNVirtualListViewEventListener>& listener);
    using ScrolledItems::init;

protected:
    bool touchItem(const engine::Point& place) override;
    bool mayMoveItem(engine::Touch* touch) override;
    void tellItemEvent(ItemEvent event, engine::Touch* touch) override;

private:
    struct Holder {
        engine::Node* node;
        int index = INVALID_ITEM_INDEX;
    };

    int indexAt(const engine::Point& place) const;
    void tellOutside(void (WNVirtualListViewEventListener::*event)(WNVirtualListView*,
                                                                   engine::Touch*),
                     engine::Touch* touch);
    void addHolders(size_t count);

    std::vector<engine::Rect> m_places;
    // An item is always held by the same one.
    std::vector<Holder> m_holders;
    WeakPointer<WNVirtualListViewEventListener> m_listener;
    int m_touchedIndex = INVALID_ITEM_INDEX;
    bool m_isHandled = false;
};

}  // namespace lussetApp::ui
