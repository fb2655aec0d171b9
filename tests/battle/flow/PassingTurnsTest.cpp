#include <gtest/gtest.h>

#include "battle/actors/BattleSave.h"
#include "battle/rules/Counters.h"
#include "battle/special/CaptainActions.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/QuestFight.h"

// What counts from one turn or wave to the next, and in what order it passes.
namespace Quest {
namespace {

TEST(PassingTurns, TheSoulsOfAWonWaveHealOnceTheyHaveArrived) {
    const PlayerDatabase player;
    QuestFight fight(
        fighterText(1, captain(R"({"type":17,"coefficient":0.1},{"type":60,"coefficient":1})")),
        {fighterText(11), fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    fight.run.isKept = true;
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    ASSERT_TRUE(fight.reach([&] { return fight.run.waits->any({Wait::TurnDamage}); }));
    const std::optional<BattleSave> kept = loadKeptBattle();
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept->enemies.front().status.actionState, ActionState::Dead) << "the wave stays won";
    ASSERT_TRUE(fight.reach([&] { return fight.field().status.teamHp > 300; }));
    EXPECT_FALSE(fight.run.waits->any({Wait::TurnDamage}));
}

// It has to hold as a turn begins, and still when he jumps.
TEST(PassingTurns, ACaptainMayJumpFromTheTurnOnThatFindsHisConditionMet) {
    QuestFight fight(
        fighterText(1, captain(R"({"type":48})", R"({"type":29,"badstates":[2],"min":1})") +
                           skill(R"({"type":10,"coefficient":2,"turn":2})")) +
            "," + fighterText(2),
        {fighterText(11, kLong)});
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    for (const CaptainEffect offered :
         {CaptainEffect::None, CaptainEffect::Jump, CaptainEffect::None}) {
        EXPECT_EQ(captainActionOf(fight.battle(), fight.ally(0)), offered);
        fight.strikeWith({1});
    }
}

// The sound of new targets is due then.
TEST(PassingTurns, HelpThatComesAsATurnBeginsIsHeardInThatTurn) {
    const std::string calls = R"({"type":68,"help_id":[12],"positions":[1,2]})";
    QuestFight fight(fighterText(1), {enemy(11, answer(R"("type":3)", calls))},
                     R"(,"help_enemies":[)" + fighterText(12, kLong) + "]");
    ASSERT_TRUE(fight.reachTurn());
    ASSERT_TRUE(fight.field().enemies.at(1));
    EXPECT_FALSE(fight.battle().memory.hasHelpCome);
}

// The wave's only enemy strikes, and then a skill fells him.
TEST(PassingTurns, AWaveThatIsWonTakesItsRevengeAlong) {
    QuestFight fight(
        fighterText(1, R"("health":3000,)" + skill(R"({"type":2,"value":5000,"location":"all"})")) +
            "," + fighterText(2, skill(R"({"type":44,"coefficient":2,"location":"all"})")),
        {fighterText(11, R"("health":1500,)" + kStrikesEachTurn), fighterText(12, kLong)});
    fight.strikeWith({1});
    EXPECT_GT(fight.field().status.damageSinceAttack, 0);
    fight.use(0);
    ASSERT_TRUE(fight.reach([&] { return fight.battle().progress.wave == 1; }));
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_FALSE(fight.run.taps->skill(fight.ally(1)));
}

// He answers the state of the rush that has won the wave, for nine turns.
TEST(PassingTurns, ACaptainAnswersInTheNextWaveWhatHasWonTheLast) {
    QuestFight fight(
        fighterText(1, R"("rush_attack":{"config":[{"tap_count":1}],"conditions":[],"effects":[
                              {"type":8,"effect_type":8,"coefficient":2,"turn":3}]},)" +
                           captain(R"({"type":104,"abnormal_types":[1],"effects":
                                  "[{\"type\":11,\"coefficient\":0.5,\"turn\":9}]"})")),
        {fighterText(11), fighterText(12, kLong)});
    fight.strikeWith({0});
    ASSERT_EQ(fight.battle().progress.wave, 1);
    const AbnormalState& answer = fight.field().status.state(StateKind::DamageCut);
    ASSERT_TRUE(fight.reach([&] { return answer.isInForce(); }));
    EXPECT_EQ(fight.run.logic->mainState(), DirectorState::PlayerTurn);
    EXPECT_EQ(answer.left(), 9);
}

// All hearts become power for one turn, and that wins the wave.
TEST(PassingTurns, TheNextWavesSlotsAreDrawnUnderTheStatesOfTheTurn) {
    QuestFight fight(fighterText(1, skill(R"({"type":174,"from":[4],"to":[1],"turn":1})")),
                     {fighterText(11), fighterText(12, kLong)},
                     R"(,"chance_slot_rate":[{"type":4,"frequency":1}])");
    fight.use(0);
    fight.strikeWith({0});
    ASSERT_EQ(fight.battle().progress.wave, 1);
    EXPECT_EQ(fight.ally(0).status.chanceSlot, Slot::Power);
}

// The wanted one is the wave's last, and falls by a tap.
TEST(PassingTurns, WhoWaitsForAWantedEnemyIsReadyInTheNextWave) {
    const std::string waits = R"("exceed_trademark_skill":{"name":"Beyond","level":1,
        "conditions":[{"type":18}],"effects":[{"type":2,"value":30,"location":"single"}]},)";
    QuestFight fight(fighterText(1, waits + skill(R"({"type":261,"turn":9,"location":"all"})")),
                     {fighterText(11), fighterText(12, kLong)});
    fight.use(0);
    fight.strikeWith({0});
    ASSERT_EQ(fight.battle().progress.wave, 1);
    EXPECT_NE(fight.ally(0).exceedSkill().exceedSkillStatus, ExceedStatus::Wait);
}

// A captain's blow behind the attacks fells the last enemy: a turn has ended all the same.
TEST(PassingTurns, HungerKeepsNoTurnFromItsEnd) {
    for (const bool isHungry : {false, true}) {
        QuestFight fight(
            fighterText(1, captain(R"({"type":10,"value":5000})")) + "," + fighterText(2),
            {fighterText(11, R"("health":3000,)"), fighterText(12, kLong)});
        ASSERT_TRUE(fight.reachTurn());
        setTurns(fight.ally(1), Counter::Bind, 5);
        putInForce(fight.battle(), StateKind::Hunger, isHungry ? 5 : 0).value = 10;
        fight.strikeWith({0});
        ASSERT_EQ(fight.battle().progress.wave, 1);
        EXPECT_EQ(turnsOf(fight.ally(1), Counter::Bind), 3) << isHungry;
    }
}

}  // namespace
}  // namespace Quest
