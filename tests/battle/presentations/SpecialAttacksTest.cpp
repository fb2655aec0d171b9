/*
 * Plays the attacks that break the usual order of a turn: the last tap, the rush, the cooperation,
 * and the actions called by a swipe down. Tests give actors these abilities by writing into their
 * fields after the battle was opened, mostly call refresh(), and then tap the allies one by one.
 * Motions and the turn's state serve as signposts, and damage is read from enemies who began with
 * 1000. Many checks depend on the moment, so each wait stops at the very state that the next line
 * looks at.
 */
#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/menus/FinalTapButton.h"
#include "battle/passives/Bonuses.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "battle/special/CaptainActions.h"
#include "battle/taps/Chain.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"

namespace Quest {
namespace {

// Three against three, who all stand on the screen.
class SpecialAttacksTest : public BattleScreen {
protected:
    SpecialAttacksTest() { open(battleAnswer()); }

    // The skill begins only some time after the tap, so its start is awaited before its end. A
    // failed assertion leaves just this helper, and the test goes on.
    void watchSkill() {
        ASSERT_TRUE(phone.runUntil([&] { return playsSkill(); }, 20));
        ASSERT_TRUE(waitForEnd());
    }
    // Goes through the enemies' turn on purpose: the player's turn is usually still on when this
    // is called, and a wait for it alone would be over at once.
    bool waitForNextTurn() {
        return phone.runUntil([&] { return run().logic->state() == DirectorState::EnemyTurn; },
                              40) &&
               phone.runUntil([&] { return run().logic->state() == DirectorState::PlayerTurn; },
                              40);
    }
    // Holds only for enemies who started with 1000; after setHealth() it tells nothing.
    int64_t lost(int place) { return 1000 - enemy(place).parameter.health; }
};

TEST_F(SpecialAttacksTest, TheLastTapOfATurnDoublesTheChain) {
    Actor& last = ally(2);
    last.hasLastTapSkill = true;
    // Written by hand into a running battle, so refresh() has to follow before anybody is tapped.
    last.lastTapSkill.effects = {effect(5, {{"coefficient", "2"}}), effect(7)};
    refresh();
    for (int i = 0; i < 3; ++i) {
        tapAlly(i);
    }
    // Compares what is shown with the stored factor, so the doubling must appear in the shown
    // chain without being multiplied into chainFactor itself.
    const auto isDouble = [&] { return shownChain(battle()) == 2 * battle().taps.chainFactor; };
    ASSERT_TRUE(phone.runUntil(isDouble, 20));
    EXPECT_EQ(last.motion, Motion::Go) << "when he sets out";
    // The doubled chain is there as soon as he sets out and must still be there when the button
    // appears, before the player has pressed it.
    ASSERT_TRUE(phone.runUntil([&] { return run().elements->find<FinalTapButton>(); }, 20));
    EXPECT_TRUE(isDouble());
    phone.run(0.05);
    phone.tap(160, 400);
    watchSkill();
    EXPECT_TRUE(battle().taps.isFinalTapMade) << "after the cut-in";
    EXPECT_TRUE(waitForNextTurn());
    EXPECT_GT(lost(1), 0) << "the last one strikes all";
    // The plan for a last tap belongs to one turn and must not reach into the next.
    EXPECT_FALSE(last.status.lastTapPlanned);
}

TEST_F(SpecialAttacksTest, ARushStrikesUntilATapIsMissed) {
    Actor& rushing = ally(0);
    rushing.hasRushAttack = true;
    rushing.rushAttack.name = "Three in a row";
    SkillConfig config;
    // Three taps would be possible, at a price of 100 of the party's health.
    config.args = Arguments({{"tap_count", "3"}, {"consumed_hp_value", "100"}});
    rushing.rushAttack.configs = {config};
    rushing.rushAttack.effects = {effect(3, {{"value", "50"}})};
    refresh();
    const int64_t health = battle().field.status.teamHp;
    tapAlly(0);
    watchSkill();
    // Nobody taps: the second strike is the last.
    EXPECT_TRUE(phone.runUntil([&] { return battle().allStopped(Team::Allies); }, 20));
    EXPECT_GT(lost(0), 0);
    // Read before the enemies' turn, whose blows would lower the health too. The price is paid
    // once, not for each strike.
    EXPECT_EQ(battle().field.status.teamHp, health - 100);
    // After a rush that broke off, the others must still be able to finish the turn.
    tapAlly(1);
    tapAlly(2);
    EXPECT_TRUE(waitForNextTurn());
}

// His cut-in would cover their blows.
TEST_F(SpecialAttacksTest, WhoHasOneWaitsForThoseBeforeHim) {
    Actor& last = ally(1);
    // Bound for longer than both rounds last, so that two allies make a whole turn and ally 1 is
    // the last of it.
    ally(2).abnormalState.bindTurns = 9;
    for (const bool isRush : {true, false}) {
        last.hasRushAttack = isRush;
        last.hasLastTapSkill = !isRush;
        // Set in both rounds, but only the flag hasLastTapSkill makes it count.
        last.lastTapSkill.effects = {effect(5, {{"coefficient", "2"}})};
        refresh();
        tapAlly(0);
        // The first ally has to be amid his blows when the other is tapped, or there would be
        // nothing to wait for.
        ASSERT_TRUE(phone.runUntil([&] { return ally(0).motion == Motion::Attack; }, 10));
        tapInTime(1);
        ASSERT_TRUE(phone.runUntil(
            [&] { return last.motion == Motion::Go || last.motion == Motion::Rush1; }, 20));
        // The wait above ends in the moment the last one sets out, as a runner or with his first
        // rush motion. By then the first must have finished.
        EXPECT_NE(ally(0).status.actionState, ActionState::Attacking) << isRush;
        EXPECT_TRUE(waitForNextTurn());
    }
}

TEST_F(SpecialAttacksTest, WhoIsParalysedHasSpentTheTurnsRush) {
    // Both could rush, but a turn has only one rush. A chance of 1 makes the paralysis certain, so
    // the first loses it.
    for (int place : {0, 1}) {
        ally(place).hasRushAttack = true;
    }
    ally(0).abnormalState.paralyzeTurns = 2;
    ally(0).abnormalState.paralyzeChance = 1;
    refresh();
    tapAlly(0);
    ASSERT_TRUE(phone.runUntil([&] { return ally(0).motion == Motion::Damage; }, 5));
    tapAlly(1);
    // The common attack motion shows that the second didn't get the rush that the first could not
    // use.
    EXPECT_TRUE(phone.runUntil([&] { return ally(1).motion == Motion::Attack; }, 10));
}

TEST_F(SpecialAttacksTest, WhoIsParalysedIsNotAskedForTheLastTap) {
    ally(2).abnormalState.paralyzeTurns = 2;
    ally(2).abnormalState.paralyzeChance = 1;
    for (int i = 0; i < 3; ++i) {
        tapAlly(i);
    }
    ASSERT_TRUE(phone.runUntil([&] { return ally(2).motion == Motion::Damage; }, 20));
    bool isAsked = false;
    EXPECT_TRUE(phone.runUntil(
        [&] {
            // Gathered at each step, since the button might come and go before the enemies' turn
            // begins, and a single look at the end would miss it.
            isAsked |= run().elements->find<FinalTapButton>() != nullptr;
            return run().logic->state() == DirectorState::EnemyTurn;
        },
        20));
    EXPECT_FALSE(isAsked);
}

TEST_F(SpecialAttacksTest, ARushEndsWhenItsFirstStrikeHasBeatenAll) {
    Actor& rushing = ally(0);
    rushing.hasRushAttack = true;
    SkillConfig config;
    config.args = Arguments(Arguments::Texts{{"tap_count", "3"}});
    rushing.rushAttack.configs = {config};
    for (int i = 0; i < 3; ++i) {
        // Only the first enemy is alive, with 1 health. The others need both no health and the
        // state Dead to count as beaten from the start.
        enemy(i).setHealth(i == 0 ? 1 : 0);
        enemy(i).status.actionState = i == 0 ? ActionState::Idle : ActionState::Dead;
    }
    refresh();
    tapAlly(0);
    EXPECT_TRUE(phone.runUntil([&] { return run().logic->isCleared(); }, 40));
    // The rush has three taps to give, yet it must not go through them all once nobody is left to
    // hit.
    EXPECT_LE(battle().evaluators.rushRun.strikes, 2);
}

TEST_F(SpecialAttacksTest, ThoseWhoAreTappedInTurnStrikeTogether) {
    Actor& owner = ally(1);
    owner.hasSuperCooperation = true;
    // At least two of a trademark are asked for, and the taps below bring two allies in turn.
    const SkillCondition crew =
        condition(6, {{"trademarks", "[1]"}, {"target_self", ""}, {"min", "2"}});
    owner.superCooperation.conditions = {crew};
    owner.superCooperation.effects = {effect(2, {{"value", "30"}})};
    // The first one's slot opens the cooperation, so he has to be tapped before its owner.
    ally(0).status.hasChanceSlot = true;
    ally(0).status.chanceSlot = Slot::Cooperation;
    refresh();
    tapInTime(0);
    tapInTime(1);
    ASSERT_TRUE(phone.runUntil([&] { return playsSkill(); }, 20));
    // Ready means both holding and having arrived: the motion alone could begin while he is still
    // on the way.
    const auto isReady = [this](int place) {
        const Actor& each = ally(place);
        return each.motion == Motion::Hold && each.transform.currentX == each.transform.x;
    };
    ASSERT_TRUE(phone.runUntil([&] { return isReady(0) && isReady(1); }, 20));
    look("cooperation-ready");
    // Their blows fall together.
    ASSERT_TRUE(phone.runUntil([&] { return ally(0).motion == Motion::Cooperation; }, 5));
    // One second is all the second has to join in after the first has begun, which is what makes
    // it a common blow.
    EXPECT_TRUE(phone.runUntil([&] { return ally(1).motion == Motion::Attack; }, 1));
    tapAlly(2);
    EXPECT_TRUE(waitForNextTurn());
    EXPECT_GT(lost(0), 0);
}

// Its common blow comes after the hits that an early tap leaves.
TEST_F(SpecialAttacksTest, AnEarlyTapLeavesTheBlowOfACooperationThatTheQuestNames) {
    // Replaces the fixture's battle by one whose quest names the cooperation. The actors are new,
    // so references must be taken only after this line.
    open(R"({"cooperations":[{"id":1,"name":"Both","member":[1,1],"effects":[)"
         R"({"type":2,"value":500,"location":"all"}]}],)" +
         battleAnswer().substr(1));
    ally(0).status.hasChanceSlot = true;
    ally(0).status.chanceSlot = Slot::Cooperation;
    Actor& last = ally(1);
    // Five hits, 6 frames apart from 20 to 44, give a long attack with hits still to come when the
    // next tap cuts in.
    last.attackHitFrames.start = 15;
    last.attackHitFrames.frames = {20, 26, 32, 38, 44};
    tapInTime(0);
    tapInTime(1);
    ASSERT_TRUE(phone.runUntil([&] { return last.motion == Motion::Attack; }, 20));
    // The test is worth something only if the tap below really comes early, so this is made sure
    // of first.
    ASSERT_EQ(judge(last), Timing::Early);
    tapAlly(2);
    ASSERT_TRUE(phone.runUntil([&] { return last.motion == Motion::Back; }, 20));
    // The strike of 500 on all has landed once, although the attack that carried it was cut short.
    EXPECT_EQ(lost(2), 500);
}

TEST_F(SpecialAttacksTest, ASwipeDownCallsForWhateverElseACharacterCan) {
    // An exceed skill becomes ready, is announced, and strengthens all of an attribute.
    Actor& captain = ally(0);
    // All three parts below go on in the same battle, so the order matters: the captain's exceed
    // skill is used up before he is given his jump.
    captain.parameter.isLeader = captain.usesExceedAttributeSkill = true;
    captain.exceedAttributeSkill.exceedSkillStatus = ExceedStatus::Wait;
    captain.exceedAttributeSkill.effects = {effect(2, {{"value", "40"}, {"location", "all"}})};
    refresh();
    // Nobody has asked for anything yet: what plays here is the announcement that the skill is
    // ready.
    ASSERT_TRUE(phone.runUntil([&] { return playsSkill(); }, 5));
    ASSERT_TRUE(waitForEnd());
    phone.run(0.3);
    EXPECT_TRUE(run().taps->specialAction(captain));
    watchSkill();
    EXPECT_EQ(battle().field.status.exceedAttributes, std::vector{captain.attributeInForce()});
    EXPECT_EQ(lost(0), 40);
    EXPECT_FALSE(run().taps->specialAction(captain)) << "once in a battle";

    // A versus skill runs down after its use.
    Actor& fighter = ally(1);
    fighter.hasVersusSkill = true;
    // A full gauge is needed for the request to be accepted.
    fighter.versusSkill.gauge = fighter.versusSkill.gaugeMax = 10;
    fighter.versusSkill.effects = {effect(2, {{"value", "70"}, {"location", "single"}})};
    phone.run(0.3);
    EXPECT_TRUE(run().taps->specialAction(fighter));
    watchSkill();
    EXPECT_TRUE(fighter.versusSkill.isCooling());

    // A captain jumps out of reach, and strikes from above in the next turn.
    captain.leaderSkillEnabled = true;
    captain.leaderSkill.setEffects({effect(48)});
    // The leader skill was changed after the battle had been set up, so the passives are worked
    // out anew before the jumps are allowed by them.
    setUpPassives(battle());
    allowJumps(battle());
    phone.run(0.3);
    EXPECT_TRUE(run().taps->specialAction(captain));
    watchSkill();
    EXPECT_GT(captain.uniqueAbnormalState.jumpTurns, 0);
    EXPECT_FALSE(canTap(battle(), captain));
    // The captain is out of reach and can't be tapped, so the other two make up the whole turn.
    tapAlly(1);
    tapAlly(2);
    ASSERT_TRUE(waitForNextTurn());
    // Taken only now, because the exceed skill and the others' blows have hurt this enemy already.
    const int64_t before = lost(0);
    tapAlly(0);
    EXPECT_TRUE(phone.runUntil([&] { return battle().allStopped(Team::Allies); }, 20));
    EXPECT_GT(lost(0), before);
    EXPECT_EQ(captain.uniqueAbnormalState.jumpTurns, 0);
    // After the strike he is back at his own place, not only free of the jump.
    EXPECT_EQ(captain.transform.currentX, captain.transform.x);
}

}  // namespace
}  // namespace Quest
