#include <gtest/gtest.h>

#include "tests/kit/RandomBattle.h"

// build/dev/tests/battles plays more of them.
TEST(RandomBattles, AllComeToAnEndWithSoundNumbers) {
    for (uint32_t seed = 1; seed <= 30; ++seed) {
        EXPECT_EQ(RandomBattle(seed).fault, "") << seed;
    }
}

TEST(RandomBattles, OneSeedGivesOneBattle) {
    for (uint32_t seed = 1; seed <= 5; ++seed) {
        const RandomBattle first(seed);
        const RandomBattle second(seed);
        EXPECT_EQ(first.ticks, second.ticks);
        EXPECT_EQ(first.damage, second.damage);
    }
}
