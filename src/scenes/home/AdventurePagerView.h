#pragma once

#include <functional>

#include "ui/scroll/LTArchListView.h"

// The keys of the adventure menu in a ring: one in front, which a tap chooses, and one at either
// side, which a tap or a flick brings there.
class AdventurePagerView : public LTArchListView, public LTArchListViewEventListener {
public:
    static AdventurePagerView* create(std::function<void(size_t index)> pressed);
    bool init(std::function<void(size_t index)> pressed);
    using LTArchListView::init;

    void ccTouchEnded(engine::Touch* touch) override;
    void reorderdZOrder(LTArchListView* view,
                        const std::vector<engine::Node*>& fromBackToFront) override;

private:
    std::function<void(size_t index)> m_pressed;
};
