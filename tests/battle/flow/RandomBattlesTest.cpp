#include <gtest/gtest.h>

#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/RandomBattle.h"

// build/dev/tests/battles plays more of them.
TEST(RandomBattles, AllComeToAnEndWithSoundNumbers) {
    const PlayerDatabase player;
    for (uint32_t seed = 1; seed <= 30; ++seed) {
        EXPECT_EQ(RandomBattle(seed).fault, "") << seed;
    }
}

TEST(RandomBattles, EndTheSameHoweverOftenThePlayerLeavesThem) {
    const PlayerDatabase player;
    for (uint32_t seed = 1; seed <= 20; ++seed) {
        const RandomBattle whole(seed, {}, 0);
        const RandomBattle interrupted(seed, {}, 50);
        EXPECT_EQ(interrupted.turns, whole.turns) << seed;
        EXPECT_EQ(interrupted.damage, whole.damage) << seed;
        EXPECT_EQ(interrupted.isWon, whole.isWon) << seed;
    }
}

TEST(RandomBattles, OneSeedGivesOneBattle) {
    const PlayerDatabase player;
    for (uint32_t seed = 1; seed <= 5; ++seed) {
        const RandomBattle first(seed);
        const RandomBattle second(seed);
        EXPECT_EQ(first.ticks, second.ticks);
        EXPECT_EQ(first.damage, second.damage);
    }
}
