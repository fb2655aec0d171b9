/*
 * Checks when a member counts as tired, in steps on one battle whose settings pile up.
 */
#include "battle/rules/Tiredness.h"

#include "tests/battle/InForce.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

using TirednessTest = TwoParties;

TEST_F(TirednessTest, WhoStandsForAllIsAsTiredAsAnyMember) {
    const auto isFirstTired = [this] { return isTired(battle.field, ally(0)); };
    putInForce(battle, StateKind::Poison, 3);
    EXPECT_TRUE(isFirstTired());
    ally(0).uniqueAbnormalState.combineTurns = 2;
    EXPECT_FALSE(isFirstTired()) << "the party feels no poison then";
    ally(1).abnormalState.blownTurns = 2;
    EXPECT_FALSE(isFirstTired());
    // While ally(0) is combined, another member's bind tires him too, though being blown away did
    // not.
    ally(1).abnormalState.bindTurns = 2;
    EXPECT_TRUE(isFirstTired());

    ally(0).uniqueAbnormalState.combineTurns = 0;
    battle.field.status.state(StateKind::Poison).turn = 0;
    EXPECT_FALSE(isFirstTired());
    battle.field.status.fortressActive = true;
    // ally(1) is still bound from above, which tires ally(0) again once he holds the fortress.
    battle.field.status.fortressSlot = 0;
    EXPECT_TRUE(isFirstTired());
}

}  // namespace
}  // namespace Quest
