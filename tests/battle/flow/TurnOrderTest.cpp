/*
 * Plays short battles and checks in which order strikes, poison, healing, reactions and states
 * take effect. Each QuestFight is built from ability texts and waves, changed by hand where a test
 * needs it, and driven by skills and attacks. Many tests then read the party's health, with
 * numbers that another order would change; others look at the wave, the turn count, the marks or
 * the bars of a resumed battle. What is changed by hand is set before the attack that has to meet
 * it.
 */
#include <gtest/gtest.h>

#include "battle/actors/BattleSave.h"
#include "battle/bars/EnemyBar.h"
#include "battle/data/Packing.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Outcome.h"
#include "battle/skills/SkillEngine.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/QuestFight.h"

namespace Quest {
namespace {

const std::string kHealth = R"("health":3000,)";

// An enemy strikes after the attacks, another one falls, and slots have collected something.
TEST(TurnOrder, AfterTheEnemiesAttacksTheStrikeComesBeforeAllThatHeals) {
    // With 500 the sum runs 3000 - 500 = 2500, then 300 from the captain's ability and 100 from
    // the slots, 2900. With 5000 the party is at 0 before anything heals, and has to stay there
    // instead of rising to 400.
    for (const auto& [strike, left] : {std::pair{500, 3000 - 500 + 300 + 100}, {5000, 0}}) {
        QuestFight fight(
            fighterText(1, kHealth + captainWith(R"({"type":60,"coefficient":1})")),
            {fighterText(11) + "," +
             fighterText(12, kLong +
                                 R"("initial_ability":{"effects":[{"type":95,"turn":9,"value":)" +
                                 std::to_string(strike) + "}]},")});
        ASSERT_TRUE(fight.reachTurn());
        TeamStatus& party = fight.field().status;
        party.sorbelCount = 1;
        party.sorbelAmount = 100;
        fight.strikeWith({0});
        ASSERT_TRUE(fight.enemy(0).isDead());
        EXPECT_EQ(party.teamHp, left);
    }
}

TEST(TurnOrder, AWaveThatPoisonHasWonStillBringsWhatSlotsHaveCollected) {
    QuestFight fight(fighterText(1, kHealth), {fighterText(11, kLong), fighterText(12, kLong)});
    ASSERT_TRUE(fight.reachTurn());
    TeamStatus& party = fight.field().status;
    party.teamHp = 1000;
    party.sorbelCount = 1;
    party.sorbelAmount = 100;
    // A million is more than the first enemy's long health, so the poison and not the attack wins
    // the wave.
    putInForce(fight.battle(), StateKind::EnemyPoison, 1).value = 1'000'000;
    fight.strikeWith({0});
    EXPECT_EQ(fight.battle().progress.wave, 1);
    EXPECT_EQ(party.teamHp, 1100);
    EXPECT_EQ(party.sorbelCount, 0);
}

// The price of hunger has felled it as it won the wave.
TEST(TurnOrder, AFallenPartyEatsNothing) {
    const std::string hungry = skill(R"({"type":169,"turn":9,"value":9999})");
    QuestFight fight(fighterText(1, hungry + captainWith(R"({"type":60,"coefficient":1})")),
                     {fighterText(11), fighterText(12, kLong)});
    fight.use(0);
    ASSERT_TRUE(fight.reachTurn());
    fight.field().status.sorbelCount = 1;
    fight.field().status.sorbelAmount = 100;
    // One attack wins the wave, and the price of 9999 is far above the party's 3000. The test then
    // waits for QuestEnd, as the player gets no further turn.
    ASSERT_TRUE(fight.run.taps->attack(fight.ally(0)));
    EXPECT_TRUE(fight.reach(DirectorState::QuestEnd));
    EXPECT_EQ(fight.field().status.teamHp, 0);
}

// A map raises it behind the enemies' turn; only that heals as the next one ends, too.
TEST(TurnOrder, WhatAFallenPartyHasntEatenIsGone) {
    const std::string strikes =
        kLong + R"("initial_ability":{"effects":[{"type":95,"turn":1,"value":9999}]},)";
    QuestFight fight(fighterText(1) + "," + fighterText(2), {fighterText(11, strikes)},
                     R"(,"map_effect":{"map_type":1,"turn":{"effects":[
                         {"type":4,"value":100,"location":"ally"}]}})");
    ASSERT_TRUE(fight.reachTurn());
    for (const int place : {0, 1}) {
        fight.ally(place).status.hasChanceSlot = true;
        fight.ally(place).status.chanceSlot = Slot::Sorbel;
    }
    fight.strikeWith({0, 1});
    // The party of 2000 has lost 9999, and the map alone brings it to 200. Sorbel left over from
    // this turn would lift the next sum beyond 200 + 200 = 400.
    EXPECT_EQ(fight.field().status.teamHp, 200);
    fight.strikeWith({0});
    EXPECT_EQ(fight.field().status.teamHp, 400);
}

// He takes all good states as the party's turn begins, in which a stronger attack is due.
TEST(TurnOrder, EnemiesReactBeforeThePartysTurnBringsAnything) {
    const std::string later =
        skill(R"({"type":163,"specified_turn":1,"next_skill_type":8,"coefficient":2,"turn":3})");
    QuestFight fight(fighterText(1, kHealth + later),
                     {enemy(11, answer(R"("type":3)", R"({"type":45})"))});
    fight.use(0);
    fight.strikeWith({0});
    // The delayed state and the enemy's answer are both due as the new turn begins. If the answer
    // came second, it would have taken AttackUp away.
    EXPECT_TRUE(fight.field().status.isInForce(StateKind::AttackUp));
}

TEST(TurnOrder, WhoLeavesInHisTurnMeetsTheReactionOnce) {
    const PlayerDatabase player;
    QuestFight fight(fighterText(1, kHealth), {enemy(11, answer(R"("type":3)", blow(100)))});
    // Set before the first turn is reached, so that this turn is kept and loadKeptBattle finds a
    // save.
    fight.run.isKept = true;
    ASSERT_TRUE(fight.reachTurn());
    EXPECT_EQ(fight.field().status.teamHp, 2900);
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    QuestFight again(*save);
    ASSERT_TRUE(again.reachTurn());
    // Still 3000 - 100, since the save holds a turn whose reaction is over. A second blow on
    // resuming would leave 2800.
    EXPECT_EQ(again.field().status.teamHp, 2900);
    EXPECT_EQ(again.battle().progress.battleTurns, 1);
}

// An enemy answers each skill with a deadly one.
TEST(TurnOrder, ACaptainStandsInForThePartyOnceInATurnToo) {
    const std::string heals = skill(R"({"type":8,"coefficient":2,"turn":1})");
    QuestFight fight(fighterText(1, kHealth + heals + captainWith(R"({"type":82})")) + "," +
                         fighterText(2, heals),
                     {enemy(11, answer(R"("type":5,"trigger_skill_type":[8])", blow(90000)))});
    fight.use(0);
    // The blow of 90000 exceeds the party's 4000, so the 1 is the captain's doing. Waiting until
    // the player may act keeps the second skill in the same turn, with no enemies' turn between.
    ASSERT_TRUE(fight.reach(
        [&] { return fight.field().status.teamHp == 1 && fight.run.logic->mayPlayerAct(); }));
    EXPECT_TRUE(fight.battle().marks.guts[0]);
    // Another state, so that the skill can be used.
    fight.field().status.state(StateKind::AttackUp).turn = 0;
    ASSERT_TRUE(fight.reach([&] { return fight.run.taps->skill(fight.ally(1)); }));
    EXPECT_TRUE(fight.reach(DirectorState::QuestEnd));
    EXPECT_EQ(fight.field().status.teamHp, 0);
}

TEST(TurnOrder, ACaptainWhoHasStoodInIsSeenBeforeTheNextWave) {
    QuestFight fight(fighterText(1, kHealth + captainWith(R"({"type":82})")),
                     {fighterText(11), fighterText(12)});
    ASSERT_TRUE(fight.reachTurn());
    // Set by hand in place of a deadly blow; winning the wave has to turn this memory into the
    // mark checked below.
    fight.battle().memory.hasStoodIn = true;
    fight.strikeWith({0});
    EXPECT_EQ(fight.battle().progress.wave, 1);
    EXPECT_TRUE(fight.battle().marks.guts[0]);
}

// Guts have held against an enemy's skill; in the next turn nobody is left who could stand in.
TEST(TurnOrder, AnEnemyWhoWasRepelledOnceCanFellThePartyWithHisNextSkill) {
    QuestFight fight(fighterText(1, kHealth + captainWith(R"({"type":82})")),
                     {enemy(11, answer(R"("type":0)", blow(90000), R"(,"act_finish":true)"), 1)});
    fight.strikeWith({0});
    EXPECT_EQ(fight.field().status.teamHp, 1);
    fight.strikeWith({0});
    EXPECT_EQ(fight.field().status.teamHp, 0);
}

// A captain beats the second one as it opens. Hunger has its price all the same, but no turn ends.
TEST(TurnOrder, AWaveWithoutATurnOnlyCountsOne) {
    const std::string opens = captainWith(R"({"type":80,"wave_count":2,
        "effects":"[{\"type\":2,\"value\":1000,\"location\":\"all\"}]"})");
    for (const bool isHungry : {false, true}) {
        QuestFight fight(fighterText(1, kHealth + opens) + "," + fighterText(2),
                         {fighterText(11), fighterText(12), fighterText(13, kLong)});
        ASSERT_TRUE(fight.reachTurn());
        setTurns(fight.ally(1), Counter::Bind, 5);
        // Zero turns leave hunger out of force, so both passes take the same steps and differ in
        // its price alone.
        putInForce(fight.battle(), StateKind::Hunger, isHungry ? 9 : 0).value = 10;
        fight.strikeWith({0});
        ASSERT_TRUE(fight.reach(
            [&] { return fight.battle().progress.wave == 2 && fight.run.logic->mayPlayerAct(); }));
        // One turn for each wave: the first is struck down, the second falls as it opens, the
        // third waits for the player. The bind goes the same two steps, from 5 to 3, with hunger
        // or without.
        EXPECT_EQ(fight.battle().progress.battleTurns, 3);
        EXPECT_EQ(fight.field().status.killTurnCount, 1);
        EXPECT_EQ(turnsOf(fight.ally(1), Counter::Bind), 3) << isHungry;
    }
}

TEST(TurnOrder, AResumedBattleHasItsBarsWhereTheyWere) {
    QuestFight fight(fighterText(1), {fighterText(11) + "," + fighterText(12)});
    ASSERT_TRUE(fight.reachTurn());
    fight.field().status.teamHp /= 2;
    // The battle goes through its packed form and back, so the second fight has only what a save
    // holds.
    QuestFight again(*unpack<BattleSave>(pack(BattleSave(fight.battle()))));
    bool hasMoved = false;
    ASSERT_TRUE(again.reach([&] {
        // Asked on the way and not just at the end, because a bar that moved and came to rest
        // would no longer be waited for.
        hasMoved |= again.run.waits->any({Wait::PartyBar});
        return again.run.logic->mayPlayerAct();
    }));
    EXPECT_FALSE(hasMoved) << "nobody has struck the party";
    for (const int place : {0, 1}) {
        const engine::Point before = EnemyBar::endOf(fight.run, fight.enemy(place));
        const engine::Point after = EnemyBar::endOf(again.run, again.enemy(place));
        EXPECT_EQ(after.y, before.y) << place;
    }
}

}  // namespace
}  // namespace Quest
