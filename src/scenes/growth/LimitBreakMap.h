#pragma once

#include <functional>
#include <vector>

#include "data/growth/LimitBreakBoard.h"
#include "engine/Node.h"
#include "ui/scroll/LTScrollEventListener.h"
#include "ui/scroll/LTScrollView.h"

class RZSSPlayer;

// The cells of a limit-break board, which go to and fro from the bottom up. A press that lasts
// explains a cell.
class LimitBreakMap : public engine::Node, public LTScrollEventListener {
public:
    struct Events {
        std::function<void(size_t place)> tapped;
        std::function<void(size_t place)> pressed;
    };
    static LimitBreakMap* create(const LimitBreakBoard& board, Events events);
    bool init(const LimitBreakBoard& board, Events events);
    using Node::init;

    // Shows the cells as they are now.
    void show();
    void scrollTo(size_t place);
    float getScroll() const { return m_view->getScrollOffsetY(); }
    void setScroll(float offset) { m_view->setScrollOffsetY(offset); }
    // Where the cell's middle is on the screen.
    engine::Point getPlace(size_t place) const;
    // "changes" is called when the light covers the cell, "done" when it is over.
    void playOpening(size_t place, std::function<void()> changes, std::function<void()> done);

    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchMoved(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;
    void scrollViewTouchCancelled(engine::Touch*) override { m_touched = std::nullopt; }

private:
    void addCell(size_t place, engine::Node* cell);
    void addRail(size_t place, engine::Node* cell) const;
    void explain(float);
    std::optional<size_t> find(const engine::Touch& touch) const;

    const LimitBreakBoard* m_board = nullptr;  // the screen's
    Events m_events;
    std::optional<size_t> m_touched;
    engine::Point m_start;
    // Children.
    LTScrollView* m_view = nullptr;
    engine::Node* m_body = nullptr;
    std::vector<engine::Node*> m_cells;
};

// An orb for each item that is spent, one after the other, at that place.
void playLimitBreakOrbs(engine::Node& parent, const engine::Point& place, int count,
                        std::function<void()> done);
