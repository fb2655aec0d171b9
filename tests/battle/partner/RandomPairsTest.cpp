#include "tests/kit/RandomPair.h"

#include <gtest/gtest.h>

#include "tests/kit/PlayerDatabase.h"

namespace {

// "pairs" plays more of them.
TEST(RandomPairsTest, SeeTheSameBattleHoweverOftenTheyLeaveIt) {
    const PlayerDatabase player;
    int turns = 0;
    int returns = 0;
    // In the last one a party falls as it enters a wave, and is saved.
    for (const uint32_t seed : {1, 2, 3, 4, 5, 1020}) {
        const RandomPair battle(seed);
        EXPECT_EQ(battle.fault, "") << seed;
        turns += battle.turns;
        returns += battle.returnsToOwn + battle.returnsToPartners;
    }
    EXPECT_GT(turns, 10);
    EXPECT_GT(returns, 5);
}

}  // namespace
