#include <gtest/gtest.h>

#include "battle/rules/Slots.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/QuestFight.h"

// What becomes of an ally's slot as he strikes, by all that can come between.
namespace Quest {
namespace {

// All slots are of this kind.
std::string onlySlot(Slot slot) {
    return R"(,"chance_slot_rate":[{"type":)" + std::to_string(codeOf(slot)) +
           R"(,"frequency":100}])";
}

void paralyse(Actor& ally) {
    ally.abnormalState.paralyzeTurns = 2;
    ally.abnormalState.paralyzeChance = 1;
}

// The next one is tapped while he walks home, which is no time at all.
TEST(SlotsInBattle, WhoKeepsHisSlotByHisTapHasItWhoeverFollows) {
    QuestFight fight(fighterText(1) + "," +
                         fighterText(2, R"("member_skill_active":true,"member_skill_1":{"effects":[
                               {"type":11,"tap_timing":3,"slots":"[1]","target_self":1}]},)") +
                         "," + fighterText(3),
                     {fighterText(11, kLong)}, onlySlot(Slot::Power));
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach([&] { return judge(fight.ally(0)) == Timing::Perfect; }));
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
    ASSERT_TRUE(fight.reach([&] { return judge(fight.ally(1)) == Timing::Impossible; }));
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(2)));
    ASSERT_TRUE(fight.reach(DirectorState::PlayerTurnEnd));
    EXPECT_TRUE(fight.ally(1).status.hasChanceSlot);
    EXPECT_FALSE(fight.ally(2).status.hasChanceSlot);
}

// Nobody has seen any meat, and a bomb isn't caught by who trembles. The last one is tapped while
// the first still runs.
TEST(SlotsInBattle, WhoIsParalysedNeitherEatsNorCatchesABomb) {
    for (const Slot slot : {Slot::Meat, Slot::Bomb}) {
        QuestFight fight(
            fighterText(1, R"("movement_speed":2,)") + "," + fighterText(2) + "," + fighterText(3),
            {fighterText(11, kLong)});
        ASSERT_TRUE(fight.reachTurn());
        fight.field().status.teamHp = 1000;
        fight.ally(1).status.hasChanceSlot = true;
        fight.ally(1).status.chanceSlot = slot;
        paralyse(fight.ally(1));
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
        ASSERT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(1)); }));
        ASSERT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(2)); }));
        ASSERT_TRUE(fight.reach(DirectorState::PlayerTurnEnd));
        EXPECT_EQ(fight.field().status.teamHp, 1000);
        EXPECT_TRUE(fight.field().status.foldBombItems.empty());
    }
}

// As who could have struck does.
TEST(SlotsInBattle, WhoIsParalysedKeepsHisWhereNoEnemyIsLeft) {
    for (const bool isParalysed : {false, true}) {
        QuestFight fight(fighterText(1) + "," + fighterText(2),
                         {fighterText(11), fighterText(12, kLong)}, onlySlot(Slot::Power));
        ASSERT_TRUE(fight.reachTurn());
        if (isParalysed) {
            paralyse(fight.ally(1));
        }
        ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
        ASSERT_TRUE(fight.reach([&] { return fight.run.taps->attack(fight.ally(1)); }));
        ASSERT_TRUE(fight.reach(DirectorState::WaveEndWait));
        EXPECT_TRUE(fight.ally(1).status.hasChanceSlot) << isParalysed;
    }
}

// The tap that burns it to death comes with the meal of the same attack.
TEST(SlotsInBattle, AFallenPartyEatsNothing) {
    QuestFight fight(fighterText(1) + "," + fighterText(2),
                     {fighterText(11, kLong + R"("initial_ability":{"effects":[
                                  {"type":251,"value":5000,"turn":9}]},)")},
                     onlySlot(Slot::Meat));
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.field().status.isInForce(StateKind::SuperBurn));
    fight.strikeInTime();
    EXPECT_TRUE(fight.reach(DirectorState::QuestEnd));
    EXPECT_EQ(fight.field().status.teamHp, 0);
}

}  // namespace
}  // namespace Quest
