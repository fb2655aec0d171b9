/*
 * Writes a turn as it is handed over, reads it back and expects the party's status to be
 * unchanged.
 */
#include "battle/partner/TurnData.h"

#include "battle/data/Packing.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/QuestFight.h"

namespace Quest {

TEST(TurnData, BringsAllThatIsToldOfTheParty) {
    constexpr const char* kLimitsDamage =
        R"("initial_ability":{"effects":[{"type":188,"value":700,"turn":9}]},)";
    QuestFight fight(fighterText(1), {fighterText(11, kLong + kLimitsDamage)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach(DirectorState::EnemyTurn));
    const TeamStatus& party = fight.field().status;
    // Proves that the limit of 700 is in force, so the comparison of the packed texts below covers
    // more than default values.
    ASSERT_EQ(party.limitedDamageCount, 700);
    const auto turn = readTurn(JsonTree(writeTurn(fight.battle(), {.userId = 2}, TurnStep::End)));
    ASSERT_TRUE(turn);
    EXPECT_EQ(pack(turn->status), pack(party));
}

}  // namespace Quest
