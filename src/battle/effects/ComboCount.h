#pragma once

#include "battle/elements/Effect.h"

namespace Quest {

// The hits of the turn, while some skill or state makes more of them worth more.
class ComboCount : public BaseScreenElement {
public:
    explicit ComboCount(BattleRun& run);

    void tick() override;
    // Another character was tapped.
    void nudge();

private:
    RZSSPlayer* m_appearing = nullptr;
    RZSSPlayer* m_nudged = nullptr;
    engine::Ref<engine::Node> m_digits;
    int m_shown = 0;
};

// Asked for at each tap: shows the count or nudges it.
void showComboCount(BattleRun& run);

}  // namespace Quest
