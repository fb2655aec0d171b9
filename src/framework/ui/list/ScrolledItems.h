#pragma once

#include "engine/Layer.h"
#include "framework/ui/scroll/WNScrollView.h"

namespace lussetApp::ui {

// What the lists have in common: items in a scroll view, whose touches become touches of the items.
class ScrolledItems : public engine::Layer, public WNScrollEventListener {
public:
    WNScrollView* getScrollView() const { return m_scrollView; }
    // Its origin is the upper left corner of the content, so that items have negative places.
    engine::Node* getListItemContainer() const { return m_itemContainer; }

    // These are answers of the scroll view.
    bool isMoving() const { return m_scrollView->isMoving(); }
    bool isSwiping() const { return m_scrollView->isTouched(); }
    bool isSliding() const { return m_scrollView->isSliding(); }
    bool isOperating() const { return m_scrollView->isOperating(); }

    // The scroll view's; from then on it takes its touches one by one, as only such a view hears
    // any over a touch-stop layer.
    void setTouchPriority(int priority) override;

    // Seconds that a finger rests on an item until that is long touched; 0 for never.
    void setLongTouchInterval(float seconds) { m_longTouchInterval = seconds; }

    void onEnter() override;

    bool scrollViewTouchWillMove(engine::Touch* touch) override;
    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchMoved(engine::Touch* touch) override;
    void scrollViewTouchCancelled(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;
    void scrollViewTouchForceCancelled() override;

protected:
    enum ItemEvent { Began, Moved, Cancelled, Ended, Selected, LongTouched };

    using Layer::init;
    bool init(const engine::Size& viewSize, WNScrollView::DIRECTION direction);
    // At least as large as the view. The upper end stays where it is on the screen.
    void setItemsSize(const engine::Size& size);
    // Brings the box to the view's upper or left edge.
    bool showBox(const engine::Rect& box, bool isAnimated);
    // What is seen of the item container.
    engine::Rect getVisibleArea() const;

    // Remembers the item at a place in the item container; false when there is none.
    virtual bool touchItem(const engine::Point& place) = 0;
    // False holds the content where it is.
    virtual bool mayMoveItem(engine::Touch* touch) = 0;
    // The touch is null when the scroll view gave it up.
    virtual void tellItemEvent(ItemEvent event, engine::Touch* touch) = 0;
    // The touched item is gone: it hears no more of this touch.
    void forgetTouchedItem() { m_isItemTouched = false; }

private:
    void longTouch(float dt);
    void allowSelection(float dt) { m_maySelect = true; }
    void endTouch(ItemEvent event, engine::Touch* touch);

    // Children, the second one in the view's container.
    WNScrollView* m_scrollView = nullptr;
    engine::Layer* m_itemContainer = nullptr;

    engine::Ref<engine::Touch> m_touch;
    bool m_isItemTouched = false;
    // The finger has not left the place where it landed.
    bool m_isSteady = false;
    bool m_maySelect = true;
    float m_longTouchInterval = 0;
};

}  // namespace lussetApp::ui
