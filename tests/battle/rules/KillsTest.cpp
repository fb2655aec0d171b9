#include "battle/rules/Kills.h"

#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

using KillsTest = TwoParties;

TEST_F(KillsTest, AnyFallOfAWantedEnemyIsKnown) {
    bookKill(battle, enemy(0), &ally(0), false, outcome);
    EXPECT_FALSE(battle.memory.hasFelledWanted);
    // Nobody has felled it: it was poisoned.
    enemy(1).abnormalState.bountyHeadTurns = 2;
    bookKill(battle, enemy(1), nullptr, false, outcome);
    EXPECT_TRUE(battle.memory.hasFelledWanted);
}

TEST_F(KillsTest, APriceOnTheHeadIsPaidOnceThoughTheEnemyStandsUpAgain) {
    enemy(0).abnormalState.bountyHeadTurns = 2;
    enemy(0).abnormalState.bountyHeadValue = 3;
    ally(0).skill.remainingTurns = 9;
    bookKill(battle, enemy(0), &ally(0), false, outcome);
    const int left = ally(0).skill.remainingTurns;
    EXPECT_LT(left, 9);
    standUp(enemy(0));
    bookKill(battle, enemy(0), &ally(0), false, outcome);
    EXPECT_EQ(ally(0).skill.remainingTurns, left);
}

}  // namespace
}  // namespace Quest
