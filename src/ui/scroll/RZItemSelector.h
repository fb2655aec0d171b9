#pragma once

#include <deque>
#include <vector>

#include "engine/Layer.h"
#include "framework/core/WeakPointer.h"

namespace engine {
class Sprite;
}
class RZItemSelector;

class RZItemSelectorListener {
public:
    virtual ~RZItemSelectorListener() = default;

    // The selected item was tapped.
    virtual void itemTouched(RZItemSelector* selector, int index) {}
    // The row stands between two items, at that share of the way to the second.
    virtual void targetNodeStatusChanged(RZItemSelector* selector, int from, int to, float share) {}
    // Another item is the nearest to the selected slot, perhaps only on the way.
    virtual void selectItemChanged(RZItemSelector* selector, int index) {}
    // The row has come to rest.
    virtual void selectItemChangeConfirmed(RZItemSelector* selector, int index) {}
};

// A place that the selector's items pass, in the space of its parent.
struct ItemSelectorSlot {
    engine::Point position;
    float scale = 1;
    float alpha = 1;
};

// A row of items that moves along fixed slots: dragged, flung or by a tap on an item. One always
// comes to rest in the selected slot.
class RZItemSelector : public engine::Layer {
public:
    static RZItemSelector* create(const engine::Size& size, std::vector<ItemSelectorSlot> slots,
                                  size_t selectedSlot,
                                  const WeakPointer<RZItemSelectorListener>& listener);
    bool init(const engine::Size& size, std::vector<ItemSelectorSlot> slots, size_t selectedSlot,
              const WeakPointer<RZItemSelectorListener>& listener);
    using Layer::init;

    void addItem(engine::Sprite* item);
    void clearItem();
    // Null out of range.
    engine::Sprite* getItemSprite(int index) const;

    int getSelectedItemIndex() const;
    // At once.
    void selectItem(int index);
    // Lets go of the finger; the row comes to rest.
    void fit();
    bool isNodeHasItem(size_t slot) const;

    void setPosition(const engine::Point& position) override;
    void update(float dt) override;
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch*) override { fit(); }

protected:
    void forgetTouches() override { fit(); }

private:
    float inRange(float place) const;
    void moveTo(float place, float seconds);
    void settle();
    void setPlace(float place);
    void placeItems();

    std::vector<ItemSelectorSlot> m_slots;
    size_t m_selectedSlot = 0;
    std::vector<engine::Sprite*> m_items;  // children
    WeakPointer<RZItemSelectorListener> m_listener;

    // Which item stands in the selected slot; between two on the way.
    float m_place = 0;
    int m_reportedIndex = 0;

    bool m_isTouched = false;
    bool m_isDragged = false;
    // Of the finger in the last frames, for a flick.
    std::deque<float> m_steps;
    float m_step = 0;

    bool m_isMoving = false;
    float m_target = 0;
    float m_way = 0;
    float m_duration = 0;
    float m_elapsed = 0;
};
