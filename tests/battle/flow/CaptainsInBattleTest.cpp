/*
 * Lets a captain's skill answer in small fights and checks at which moment it does so and with how
 * much. The fights are written as JSON fragments, with the captain as the first ally. A test taps
 * or uses a skill, lets the battle run on with `reach` until something holds, and then reads the
 * team's states or what the enemy has lost. Where a state is expected to appear, the wait for it
 * must come after the tap or skill that is its occasion.
 */
#include <gtest/gtest.h>

#include "tests/battle/FighterTexts.h"
#include "tests/kit/QuestFight.h"

// What captains answer, and when.
namespace Quest {
namespace {

// Whoever strikes next needn't wait until the first one is home.
TEST(CaptainsInBattle, AnswerACriticalAttackWithItsLastHit) {
    const std::string critical = R"("potential_skill_active":true,"potential_skill_1_id":1,
        "potential_skill_1":{"level":1,"effects":[{"type":1,"coefficient":0.5}]},)";
    QuestFight fight(fighterText(1, critical + captainWith(R"({"type":96,
                         "effects":"[{\"type\":8,\"coefficient\":3,\"turn\":1}]"})")) +
                         "," + fighterText(2),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach([&] { return judge(fight.ally(0)) == Timing::Perfect; }));
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(1)));
    ASSERT_TRUE(fight.reach([&] { return fight.field().status.isInForce(StateKind::AttackUp); }));
    // No attack has been counted yet although the state is in force, so the answer came with the
    // hit and not with the attacker's return.
    EXPECT_EQ(fight.battle().progress.attacks, 0);
}

// Nobody answers how the last strike of a rush was timed, but the slot of who is tapped then
// counts.
TEST(CaptainsInBattle, AnswerATappedSlotAlsoAmidARush) {
    QuestFight fight(
        fighterText(
            1, captainWith(R"({"type":83,"slots":"[1]","positions":"[1,2]",
                                       "effects":"[{\"type\":8,\"coefficient\":2,\"turn\":5}]"})") +
                   R"("rush_attack":{"config":[{"tap_count":1}],"conditions":[],"effects":[]},)") +
            "," + fighterText(2),
        {fighterText(11, kLong)}, R"(,"chance_slot_rate":[{"type":1,"frequency":100}])");
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    // The second tap has to fall into the rush itself, so the test stops at this motion and first
    // makes sure that nothing has been answered yet.
    ASSERT_TRUE(fight.reach([&] { return fight.ally(0).motion == Motion::Rush4; }));
    EXPECT_FALSE(fight.field().status.isInForce(StateKind::AttackUp));
    EXPECT_TRUE(fight.run.taps->attack(fight.ally(1)));
    // No tick lies between the tap and this check, so the answer must come within the call of
    // `attack`.
    EXPECT_TRUE(fight.field().status.isInForce(StateKind::AttackUp));
}

// Only the player uses a skill that is charged in part: the captain answers harm with all of it.
TEST(CaptainsInBattle, UseTheirWholeSkillOfTheirOwnAccord) {
    QuestFight fight(
        fighterText(1,
                    captainWith(R"({"type":74,"condition_type":1,"value":1})") +
                        R"("ability_id":1,"ability":{"interval":9,"sub_1_interval":2,"start_at":7,
                "effects":[{"type":2,"value":5000,"location":"single"}],
                "sub_1_effects":[{"type":2,"value":50,"location":"single"}]},)") +
            "," + fighterText(2, kLong),
        {fighterText(11, kLong + R"("attack_damage":9,"ai":{"attack_interval":9,"start_at":1},)")});
    fight.strikeWith({1});
    // The charge is 9 - 7 = 2 turns, just enough for the first stage with its 50. A loss of 5000
    // can therefore come only from the whole skill.
    EXPECT_TRUE(fight.reach([&] { return fight.lostBy(0) >= 5000; }));
}

// Nobody has tapped its movie, so it does what few points earn.
TEST(CaptainsInBattle, UseAMovieSkillOfTheirOwnAccordWithoutPoints) {
    QuestFight fight(
        fighterText(1, captainWith(R"({"type":74,"condition_type":1,"value":1})") +
                           R"("ability_id":1,"ability":{"is_action_skill":true,"interval":9,
                "start_at":7,"effects":[{"type":2,"value":50,"location":"single"},
                                        {"type":2,"value":50000,"location":"single"}],
                "conditions":[{"type":34,"effect_index":"0","less_than":"35"},
                    {"type":34,"effect_index":"1","greater_than_or_equal_to":"35"}]},)") +
            "," + fighterText(2, kLong),
        {fighterText(11, kLong + R"("attack_damage":9,"ai":{"attack_interval":9,"start_at":1},)")});
    fight.strikeWith({1});
    const int64_t before = fight.lostBy(0);
    EXPECT_TRUE(fight.reach([&] { return !fight.run.waits->any({Wait::Skill}); }));
    // The remainder of 50 belongs to the effect for fewer than 35 points, provided that all other
    // losses are full hundreds. The next check rules out the effect for 35 points and more.
    EXPECT_EQ(before % 100, 50) << before;
    EXPECT_LT(before, 50000);
}

// The skill heals whom the player picks, and only then the captain's occasion is there.
TEST(CaptainsInBattle, AnswerThePartysHealthOnceThePlayerHasChosen) {
    QuestFight fight(fighterText(1, captainWith(R"({"type":102,"check_type":[2],
                                       "greater_than_or_equal_to":0.8,
                                       "effects":"[{\"type\":8,\"coefficient\":2,\"turn\":5}]"})")) +
                         "," + fighterText(2, skill(R"({"type":5,"value":1000,"select":1})")),
                     {fighterText(11, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    // Health is full here and above the 0.8, yet the captain has not answered: the bound alone is
    // no occasion.
    ASSERT_FALSE(fight.field().status.isInForce(StateKind::AttackUp));
    // Two fighters have 2000 together, so this is a share of 0.5. The healing of 1000 lifts it
    // over 0.8 again.
    fight.field().status.teamHp = 1000;
    fight.use(1);
    EXPECT_TRUE(fight.reach([&] { return fight.field().status.isInForce(StateKind::AttackUp); }));
}

// The captain answers skills of three to six turns.
TEST(CaptainsInBattle, AnswerTheStageThatWasUsed) {
    QuestFight fight(
        fighterText(1, captainWith(R"({"type":85,"condition_type":1,"min_turn":3,"max_turn":6,
                                       "effects":"[{\"type\":8,\"coefficient\":2,\"turn\":5}]"})")) +
            "," + fighterText(2, R"("ability_id":1,"ability":{"interval":12,"sub_1_interval":5,
                "start_at":7,"effects":[{"type":2,"value":9,"location":"single"}],
                "sub_1_effects":[{"type":2,"value":5,"location":"single"}]},)"),
        {fighterText(11, kLong)});
    fight.use(1);
    // With 12 - 7 = 5 turns charged, the first stage is used and takes 5 instead of 9. Its 5 turns
    // lie between 3 and 6, while the full 12 would not.
    EXPECT_EQ(fight.lostBy(0), 5);
    EXPECT_TRUE(fight.reach([&] { return fight.field().status.isInForce(StateKind::AttackUp); }));
}

}  // namespace
}  // namespace Quest
