#pragma once

#include <functional>

#include "battle/elements/Effect.h"

namespace Quest {

// A tap anywhere calls for the next strike of a rush, once.
class RushTapButton : public Effect {
public:
    RushTapButton(BattleRun& run, std::function<void()> tap);

    void tick() override;
    bool message(const Message& message) override;

private:
    std::function<void()> m_tap;
};

}  // namespace Quest
