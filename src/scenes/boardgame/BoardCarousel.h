#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/scroll/LTArchListView.h"

// Leagues or areas of the board game, which a finger turns; the one in front floats.
class BoardCarousel : public engine::Layer, public LTArchListViewEventListener {
public:
    struct Entry {
        int island = 0;
        bool isLocked = false;
        // Pictures below the island; the name is only seen in front.
        std::string emblem = {};
        std::string name = {};
    };
    struct Answers {
        std::function<void(size_t index)> turned;
        std::function<void(size_t index)> tapped;
    };

    static BoardCarousel* create(const std::vector<Entry>& entries, size_t first,
                                 const Answers& answers);
    bool init(const std::vector<Entry>& entries, size_t first, const Answers& answers);
    using Layer::init;

    // While it can't be turned, the entry in front doesn't float either.
    void setTurnable(bool isTurnable);

    void reorderdZOrder(LTArchListView* view,
                        const std::vector<engine::Node*>& fromBackToFront) override;
    void topItemIndexChanged(LTArchListView* view, size_t previous, size_t current) override;
    void archViewTouchBegan(LTArchListView* view) override;
    void archViewTouchCancelled(LTArchListView* view) override;
    void archViewTouchEnded(LTArchListView* view) override;
    void archViewTouchSelected(LTArchListView* view) override;

private:
    struct Item {
        engine::Node* island;
        engine::Node* name;
        bool isLocked;
    };

    void addEntry(const Entry& entry);
    void setInFront(size_t index, bool isInFront);

    std::vector<Item> m_items;
    Answers m_answers;
    LTArchListView* m_list = nullptr;  // a child
};
