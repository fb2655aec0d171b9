#pragma once

#include <vector>

#include "engine/Layer.h"
#include "framework/core/ListenerList.h"

class LTArchListView;

// Follows an arch list. The current item is that of the view's index.
class LTArchListViewEventListener {
public:
    virtual ~LTArchListViewEventListener() = default;

    // The items after every move, the front one last.
    virtual void reorderdZOrder(LTArchListView* view,
                                const std::vector<engine::Node*>& fromBackToFront) {}
    virtual void topItemIndexChanged(LTArchListView* view, size_t previous, size_t current) {}
    virtual void archViewTouchBegan(LTArchListView* view) {}
    virtual void archViewTouchMoved(LTArchListView* view) {}
    virtual void archViewTouchCancelled(LTArchListView* view) {}
    virtual void archViewTouchEnded(LTArchListView* view) {}
    // After the end of a touch that was a tap.
    virtual void archViewTouchSelected(LTArchListView* view) {}
};

// How the items stand: on an arch, whose top is the front, or round a whole ellipse, whose front is
// its lowest point.
struct ArchShape {
    float radius = 0;
    float rateX = 1;
    float rateY = 0.2f;
    // Of the items at the ends of an arch, and of the front one.
    float sideScale = 0.6f;
    float frontScale = 1;
    bool isCircle = false;
};

// A few items that a finger turns about a common centre, the middle of the view. One of them, the
// current one, always comes to rest at the front.
class LTArchListView : public engine::Layer {
public:
    static LTArchListView* create(const engine::Size& size, const ArchShape& shape);
    bool init(const engine::Size& size, const ArchShape& shape);
    using Layer::init;

    void registerEventHandler(const WeakPointer<LTArchListViewEventListener>& listener) {
        m_listeners.add(listener);
    }
    void addItem(engine::Node* item);
    const std::vector<engine::Node*>& getItems() const { return m_items; }

    size_t getIndex() const { return m_index; }
    // False out of range.
    bool setIndex(size_t index) { return turnTo(index, true); }
    // At once.
    bool setDefaultIndex(size_t index) { return turnTo(index, false); }

    // How far beyond the view touches count.
    void setTouchMargin(const engine::Size& margin) { m_touchMargin = margin; }
    // Share of the usual way that a finger must cover to turn to the next item.
    void setSwipeRate(float rate) { m_swipeRate = rate; }

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override { cancel(); }

protected:
    void forgetTouches() override;

private:
    using Event = void (LTArchListViewEventListener::*)(LTArchListView*);

    bool turnTo(size_t index, bool isAnimated);
    void turnBy(int items);
    void cancel();
    void tell(Event event);
    void placeItems();
    float itemInterval() const;
    engine::Rect rectInWorld() const;

    ArchShape m_shape;
    std::vector<engine::Node*> m_items;  // children
    ListenerList<LTArchListViewEventListener> m_listeners;
    size_t m_index = 0;
    engine::Size m_touchMargin;
    float m_swipeRate = 1;

    // Degrees by which the items are turned, and those of the turn that runs.
    float m_turn = 0;
    float m_turnStart = 0;
    float m_turnWay = 0;
    float m_turnTime = 0;
    bool m_isTurning = false;
    bool m_isTouched = false;
    // The finger has caught the items on their way.
    bool m_wasTurning = false;
};
