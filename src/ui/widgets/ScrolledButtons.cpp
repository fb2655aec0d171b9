/*
 * Gives taps and holds to buttons whose touches are passed in from outside. touchBegan remembers
 * the button, and then either touchHeld or touchEnded uses it up, so one touch never does both.
 * Where buttons overlap, the one added first wins.
 */
#include "ui/widgets/ScrolledButtons.h"

#include <algorithm>
#include <cmath>

#include "engine/Node.h"
#include "engine/Touch.h"
#include "ui/animation/UIAnimation.h"

using engine::Node;
using engine::Touch;

void ScrolledButtons::add(Node* button, std::function<void()> tap, float margin,
                          std::function<void()> hold) {
    m_buttons.push_back({button, std::move(tap), margin, std::move(hold)});
}

const ScrolledButtons::Button* ScrolledButtons::find(const Touch& touch) const {
    const auto isHit = [&touch](const Button& button) {
        const Node* const node = button.node.get();
        if (!node || !node->getParent() || !node->isVisibleInTree()) {
            return false;
        }
        engine::Rect box = node->getBoundingBox();
        // Grows the box on all sides: a margin of 5 turns 40 by 20 into 50 by 30. The box is in
        // the parent's space, so the touch is converted to that.
        box = {box.x - button.margin, box.y - button.margin, box.width + 2 * button.margin,
               box.height + 2 * button.margin};
        return box.contains(node->getParent()->convertToNodeSpace(touch.getLocation()));
    };
    const auto found = std::ranges::find_if(m_buttons, isHit);
    return found == m_buttons.end() ? nullptr : &*found;
}

void ScrolledButtons::touchBegan(const Touch& touch) {
    const Button* const button = find(touch);
    m_touched = button ? button->node.get() : nullptr;
    if (button) {
        UIAnimation::buttonPushActionToScale(button->node.get(), button->node->getScale());
    }
}

void ScrolledButtons::touchEnded(const Touch& touch) {
    constexpr float kTolerance = 15;
    const engine::Point way = touch.getLocation() - touch.getStartLocation();
    // Forgets the button whatever follows. After a hold this is null, which no found button
    // equals, so no tap comes.
    const Node* const touched = std::exchange(m_touched, nullptr);
    const Button* const button = find(touch);
    if (button && button->node.get() == touched && std::abs(way.x) <= kTolerance &&
        std::abs(way.y) <= kTolerance) {
        // The call may take the buttons away.
        if (const auto tap = button->tap) {
            tap();
        }
    }
}

void ScrolledButtons::touchHeld() {
    const auto button = std::ranges::find_if(m_buttons, [this](const Button& one) {
        return m_touched && one.node.get() == m_touched && one.hold;
    });
    if (button != m_buttons.end()) {
        // Cleared before the call, so that lifting the finger doesn't tap too. The copy survives
        // if the call takes the buttons away.
        m_touched = nullptr;
        const auto hold = button->hold;
        hold();
    }
}
