#pragma once

#include <functional>

#include "battle/elements/Message.h"
#include "engine/Node.h"

namespace Quest {

// A finger on something that shows more when it is held. What it has opened closes with the finger,
// with the permission, or with this.
class HeldPress {
public:
    struct Help {
        std::function<bool()> mayOpen;
        std::function<void()> open;
        std::function<void()> close;
        // A finger that landed elsewhere may come over it.
        bool takesSliding = false;
        // What has opened shows how to swipe: it stays while the finger does so.
        bool staysOpen = false;
    };
    static constexpr int TICKS = 7;
    static constexpr int TICKS_ON_CHIP = 16;

    // The area is the node's, wherever it stands.
    HeldPress(engine::Node* area, Help help, int ticks = TICKS);
    ~HeldPress();
    HeldPress(const HeldPress&) = delete;
    HeldPress& operator=(const HeldPress&) = delete;

    // True for what the pressing finger does, from its landing to its end.
    bool message(const Message& message);
    void tick();
    void letGo();

    bool isPressed() const { return m_finger != NO_FINGER; }
    bool isOpen() const { return m_isOpen; }
    bool isInside(const engine::Point& position) const;

private:
    static constexpr int NO_FINGER = -1;

    engine::Ref<engine::Node> m_area;
    Help m_help;
    int m_ticks;
    int m_held = 0;
    int m_finger = NO_FINGER;
    bool m_isOpen = false;
};

}  // namespace Quest
