#pragma once

#include "battle/elements/Effect.h"

namespace Quest {

// What the chain multiplies the damage by, rated good, great or perfect. Each tap that moves the
// chain shows it anew.
class ChainFactor : public BaseScreenElement {
public:
    ChainFactor(BattleRun& run, float factor);

    void tick() override;
    // Another one takes its place in a moment.
    void giveWay();

private:
    void add(const std::string& file, const engine::Point& place, int depth,
             const RZSSTextureChangeData& changes = {});

    std::vector<RZSSPlayer*> m_players;
    float m_factor;
    int m_ticksLeft = -1;
};

// Instead of the one that is shown; nothing while the chain is worth nothing, unless a tap has
// added to it all the same.
void showChainFactor(BattleRun& run, bool hasRisen = false);

}  // namespace Quest
