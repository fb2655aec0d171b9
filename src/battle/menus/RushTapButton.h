#pragma once

#include <functional>

#include "battle/elements/Effect.h"

namespace Quest {

// A tap anywhere calls for the next strike of a rush, once.
class RushTapButton : public Effect {
public:
    RushTapButton(BattleRun& run, std::function<bool()> tap);

    void tick() override;
    bool message(const Message& message) override;

private:
    // Takes the tap, and answers whether it was accepted.
    std::function<bool()> m_tap;
};

}  // namespace Quest
