#pragma once

#include <functional>

#include "battle/elements/HeldPress.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

class BattleRun;
class HelpWindow;

// A sign that explains itself while a finger rests on it. The finger may have come from elsewhere.
class HelpSign {
public:
    using Open = std::function<HelpWindow*()>;
    HelpSign(BattleRun& run, engine::Node& area, Open open);

    void message(const Message& message) { m_press.message(message); }
    void tick() { m_press.tick(); }
    bool isPressed() const { return m_press.isPressed(); }

private:
    WeakPointer<HelpWindow> m_window;
    HeldPress m_press;
};

}  // namespace Quest
