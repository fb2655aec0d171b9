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

}  // namespace
}  // namespace Quest
