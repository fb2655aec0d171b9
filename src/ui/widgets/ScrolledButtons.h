#pragma once

#include <functional>
#include <vector>

#include "framework/core/WeakPointer.h"

namespace engine {
class Node;
class Touch;
}  // namespace engine

// Buttons among what scrolls: a finger that leaves one where it came down taps it, any other moves
// the content. Whoever hears of the view's touches passes them on.
class ScrolledButtons {
public:
    // The margin widens where it can be touched. "hold" answers a finger that rests.
    void add(engine::Node* button, std::function<void()> tap, float margin = 0,
             std::function<void()> hold = {});
    void clear() { m_buttons.clear(); }

    void touchBegan(const engine::Touch& touch);
    void touchEnded(const engine::Touch& touch);
    void touchCancelled() { m_touched = nullptr; }
    void touchHeld();

private:
    struct Button {
        WeakPointer<engine::Node> node;
        std::function<void()> tap;
        float margin;
        std::function<void()> hold;
    };

    const Button* find(const engine::Touch& touch) const;

    std::vector<Button> m_buttons;
    const engine::Node* m_touched = nullptr;
};
