#pragma once

#include "battle/effects/Effect.h"

namespace Quest {

// The hits that follow each other in time, as a badge whose colour tells what the chain is worth.
// Shown from the second one on, as long as the turn lasts.
class ChainCount : public BaseScreenElement {
public:
    explicit ChainCount(BattleRun& run);

    void tick() override;

private:
    void show(int count);

    RZSSPlayer* m_badge = nullptr;
    int m_shown = 0;
};

}  // namespace Quest
