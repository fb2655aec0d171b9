#pragma once

#include <functional>
#include <vector>

#include "engine/Node.h"
#include "ui/scroll/LTScrollView.h"

// Parts of a scrolled body that can be tapped. A finger that scrolls taps nothing. It belongs to
// the view, as a child.
class ScrolledTaps : public engine::Node, public LTScrollEventListener {
public:
    struct Area {
        engine::Ref<engine::Node> node;  // within the body
        std::function<void()> tapped;
    };
    static ScrolledTaps* addTo(LTScrollView& view, std::vector<Area> areas);

    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchMoved(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;

private:
    const Area* find(const engine::Touch& touch) const;

    std::vector<Area> m_areas;
    engine::Point m_start;
    const Area* m_touched = nullptr;
};
