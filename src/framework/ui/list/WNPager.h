#pragma once

#include "framework/ui/list/WNListView.h"

namespace lussetApp::ui {

class WNPager;

// Follows the touches of the pages, too.
class WNPagerEventListener : public WNListViewEventListener {
public:
    virtual void pageIndexChanged(WNPager* pager, unsigned oldIndex, unsigned newIndex) {}
};

// Pages side by side of which one is in view. A flick or a long enough drag turns the page.
class WNPager : public engine::Layer, public WNScrollEventListener {
public:
    // In a loop the first page follows the last one.
    static WNPager* create(const engine::Size& pageSize, bool isLoop);

    bool init(const engine::Size& pageSize, bool isLoop);
    using Layer::init;

    WNListView* getListView() const { return m_list; }
    void registerEventListener(const WeakPointer<WNPagerEventListener>& listener);

    // The priority of the list that the pages lie in.
    void setTouchPriority(int priority) override;

    // The same as for a list. The current page stays in view.
    bool addItem(WNListViewItem* item);
    WNListViewItem* addItem(engine::Node* node);

    unsigned getIndex() const;
    bool setIndex(unsigned index, bool isAnimated);

    // Of a page's width, what a slow drag must cover to turn it, and of that the part that is
    // enough for a flick.
    float getNextIndexLengthPer() const { return m_nextIndexLengthPer; }
    void setNextIndexLengthPer(float share, float flickPart = 0.1f) {
        m_nextIndexLengthPer = share;
        m_flickPart = flickPart;
    }
    // Without it only setIndex() turns pages.
    bool doFlickPaging() const { return m_isFlickPaging; }
    void setDoFlickPaging(bool isEnabled) { m_isFlickPaging = isEnabled; }

    void update(float dt) override;
    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchCancelled(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;
    void scrollViewTouchForceCancelled() override;

private:
    // -1, 0 or 1.
    int pagesToTurn(const engine::Touch& touch) const;

    // A child.
    WNListView* m_list = nullptr;
    ListenerList<WNPagerEventListener> m_listeners;
    unsigned m_index = 0;  // may lie beyond the last page while it is filled anew
    bool m_isLoop = false;
    bool m_isFlickPaging = true;
    float m_nextIndexLengthPer = 0.3f;
    float m_flickPart = 0.1f;
    int m_framesSinceTouch = 0;
};

// Screens know it by both names.
using WNHorizontalPager = WNPager;

}  // namespace lussetApp::ui
