#pragma once

#include "battle/elements/Effect.h"

namespace Quest {

// The hits that follow each other in time, as a badge whose colour tells what the chain is worth.
// Shown from the second one on, until the turn's totals are told.
class ChainCount : public BaseScreenElement {
public:
    explicit ChainCount(BattleRun& run);

    void tick() override;
    // It stays away until the next chain begins.
    void hide() { m_isOver = true; }

private:
    void show(int count);

    RZSSPlayer* m_badge = nullptr;
    int m_shown = 0;
    bool m_isOver = false;
};

// Hides all that counts the turn's hits.
void hideChain(BattleRun& run);

}  // namespace Quest
