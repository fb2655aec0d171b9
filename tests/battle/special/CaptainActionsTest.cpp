/*
 * Checks what captains can do beyond their plain bonuses: change form, combine the party, grow
 * hungry and pass effects on for later. The fixture makes ally 0 the captain. A test gives him one
 * effect through lead, then drives the rules by hand with taps, taken actions, binds, exchanges
 * and countdowns. The shared battle carries the result from call to call, so the order of these
 * calls is what is tested. Form, power, health and the offered action are read in between.
 */
#include "battle/passives/Bonuses.h"
#include "battle/passives/TapAnswers.h"
#include "battle/rules/CaptainExchange.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Turns.h"
#include "battle/special/CaptainActions.h"

#include "battle/special/CaptainPower.h"
#include "battle/special/Combination.h"
#include "battle/special/Hunger.h"
#include "battle/special/SentEffects.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

struct CaptainActionsTest : TwoParties {
    // The captain's flags and the health have to stand before lead sets up the passives and fills
    // him up. A health of 1000 keeps shares easy to read.
    CaptainActionsTest() {
        captain.parameter.isLeader = captain.leaderSkillEnabled = true;
        battle.field.status.totalMaxHp = battle.field.status.teamHp = 1000;
        battle.quest.waves.resize(1);
    }
    // The passives are set up again after the effect is replaced, since they would otherwise still
    // follow the former one. Calling it anew within a test is therefore allowed.
    void lead(CaptainEffect type, Arguments::Texts texts) {
        captain.leaderSkill.setEffects({effect(type, std::move(texts))});
        setUpPassives(battle);
        fillUp(battle, captain);
    }
    // A turn in which the party has attacked.
    void passTurn() {
        // Set anew before each countdown, so the tests need not rely on what the last one left.
        // Whether the party has attacked decides if power is taken.
        battle.marks.hasAttackedForTurnCountdown = true;
        countDownCaptainActions(battle, outcome);
    }
    CaptainEffect offered() { return captainActionOf(battle, captain); }
    // Below zero he has no changed form; 0 is the first form and 1 the stronger one.
    int form() const { return captain.uniqueAbnormalState.transformLevel; }

    // Bound before the constructor's body runs, which already uses it. It stays with ally 0 even
    // after another has become captain.
    Actor& captain = ally(0);
};

TEST_F(CaptainActionsTest, TheGearNeedsPerfectTapsAndWearsOff) {
    // Two perfect taps give enough power for a form, four reach the maximum and the stronger form.
    // At a price of two a turn, four last through one countdown and run out in the second.
    lead(CaptainEffect::Gear, {{"max_gear_count", "4"}, {"decrement_gear_count", "2"}});
    const auto tapTwice = [&] {
        for (int i = 0; i < 2; ++i) {
            answerTap(battle, nullptr, &captain, Timing::Perfect, outcome);
        }
    };
    // He can always be asked for it, and without power it comes to nothing.
    EXPECT_EQ(offered(), CaptainEffect::Gear);
    takeCaptainActions(battle, captain, outcome);
    EXPECT_EQ(form(), -1);
    tapTwice();
    // Its price in a fierce battle is taken with the swipe.
    putInForce(battle, StateKind::FierceBattle, 3).value = 10;
    takeCaptainActions(battle, captain, outcome);
    // Taking the action itself leaves the health whole, although the fierce battle is in force.
    EXPECT_EQ(battle.field.status.teamHp, 1000);
    EXPECT_EQ(form(), 0);
    tapTwice();
    takeCaptainActions(battle, captain, outcome);
    EXPECT_EQ(form(), 1);
    passTurn();
    EXPECT_EQ(form(), 1);
    passTurn();
    EXPECT_EQ(form(), -1);
}

// It costs power also when a bind ends the strongest form before the turn does.
TEST_F(CaptainActionsTest, ABindTakesPowerAfterAnAttack) {
    // Both passes start from the stronger form with a power of 4. With an attack the bind takes 3
    // and leaves 1; without one it ends the form and the power stays.
    for (const bool hasAttacked : {false, true}) {
        lead(CaptainEffect::Gear, {{"max_gear_count", "4"}, {"decrement_gear_count", "3"}});
        int& power = captain.uniqueParameter.gearCount;
        captain.uniqueAbnormalState.transformLevel = 1;
        power = 4;
        battle.marks.hasAttackedForTurnCountdown = hasAttacked;
        hinder(battle, captain, Counter::LeaderSkillBind, 1, outcome);
        EXPECT_EQ(form(), -1);
        EXPECT_EQ(power, hasAttacked ? 1 : 4);
    }
}

// Whoever hands his office over gives up the form.
TEST_F(CaptainActionsTest, AnExchangeTakesTheFormAndNoPower) {
    lead(CaptainEffect::Renko, {{"max_renko_count", "4"}, {"decrement_renko_count", "2"}});
    captain.uniqueAbnormalState.transformLevel = 1;
    captain.uniqueParameter.renkoCount = 3;
    // With the mark set a price could be due, so the unchanged power of 3 shows that the exchange
    // takes none.
    battle.marks.hasAttackedForTurnCountdown = true;
    exchangeCaptain(battle, ally(1), outcome);
    EXPECT_EQ(form(), -1);
    EXPECT_EQ(captain.uniqueParameter.renkoCount, 3);
}

// The gears live on what is eaten while their owner leads; others may use it for a skill.
TEST_F(CaptainActionsTest, OnlyWhoHasGearsLosesHisMealsWhenCaptainsChange) {
    // One meal is counted while he leads and one while ally 1 does. With gears none is left at the
    // end; with the other action both are.
    for (const auto& [action, meals] :
         {std::pair{CaptainEffect::Gear, 0}, {CaptainEffect::Renko, 2}}) {
        lead(action, {});
        // Cleared by hand, because the same captain goes through both passes.
        captain.uniqueParameter.mealsEaten = 0;
        countMeal(battle);
        exchangeCaptain(battle, ally(1), outcome);
        countMeal(battle);
        returnCaptain(battle, outcome);
        EXPECT_EQ(captain.uniqueParameter.mealsEaten, meals);
    }
}

TEST_F(CaptainActionsTest, ANewCaptainIsNotHungryAtOnce) {
    lead(CaptainEffect::Attack, {{"coefficient", "1"}});
    ally(1).leaderSkill.setEffects({effect(CaptainEffect::Hungry, {{"turn", "3"}})});
    // The count of 3 starts with the exchange: two turns pass quietly and the third makes him
    // hungry.
    exchangeCaptain(battle, ally(1), outcome);
    for (int turn = 0; turn < 2; ++turn) {
        passTurn();
        EXPECT_EQ(nextHungry(battle), nullptr);
    }
    passTurn();
    EXPECT_EQ(nextHungry(battle), &ally(1));
}

TEST_F(CaptainActionsTest, RenkoPaysWithHealthUntilHeIsTired) {
    lead(CaptainEffect::Renko, {{"max_renko_count", "4"}, {"reduce_hp_percent", "0.3"}});
    // The price is 0.3 of the full 1000, so 300 each time and not a share of the rest. At 100 it
    // can no longer be paid; the health stays and he is tired.
    const int64_t left[]{700, 400, 100, 100};
    for (const int64_t expected : left) {
        EXPECT_EQ(form(), -1);
        openTurn(battle, outcome);
        EXPECT_EQ(battle.field.status.teamHp, expected);
    }
    EXPECT_TRUE(captain.uniqueAbnormalState.tiredByTransform);
}

TEST_F(CaptainActionsTest, WhoIsNotFedStrikesByHimself) {
    lead(CaptainEffect::Hungry, {{"turn", "2"}});
    passTurn();
    EXPECT_EQ(nextHungry(battle), nullptr);
    passTurn();
    EXPECT_EQ(nextHungry(battle), &captain);
    // The meal comes before the countdown, so the hunger ends in that turn and the count stands at
    // 1 of 2 again.
    battle.memory.hasEaten = true;
    passTurn();
    EXPECT_EQ(nextHungry(battle), nullptr);
    EXPECT_EQ(captain.uniqueAbnormalState.extraLeaderSkillTurns, 1);
}

TEST_F(CaptainActionsTest, ATurnThatASkillEndsAfterTheAttackMakesHungryToo) {
    lead(CaptainEffect::Hungry, {{"turn", "1"}});
    battle.field.status.gameOverReason = GameOverReason::AfterAttack;
    battle.marks.hasAttackedForTurnCountdown = true;
    // No countdown is called here: reviving after the attack has to close the turn itself, and a
    // limit of 1 makes that show at once.
    reviveParty(battle, outcome);
    EXPECT_EQ(nextHungry(battle), &captain);
}

TEST_F(CaptainActionsTest, AWholePartyFightsAsOneThenRests) {
    ally(1).parameter.characterType = CharacterType::Slash;
    lead(CaptainEffect::Combine,
         {{"combine_turn", "1"},
          {"cooling_turn", "2"},
          {"character_types", "[" + std::to_string(static_cast<int>(CharacterType::Slash)) + "]"},
          {"effects", R"([{"type":0,"attack_type":2,"coefficient":0.8,"sub_location":"column",
                           "sub_coefficient":0.5}])"}});
    EXPECT_EQ(offered(), CaptainEffect::None);
    // The fixture fills the first three places. The action is offered only when the rest are taken
    // too.
    for (int place = 3; place < Party::PLACES; ++place) {
        add(Team::Allies, place);
    }
    EXPECT_EQ(offered(), CaptainEffect::Combine);
    takeCaptainActions(battle, captain, outcome);
    const std::vector<Struck> struck = struckBy(battle, ally(1), enemy(0));
    // Ends the test if the second hit is missing, since the lines below index into it.
    ASSERT_EQ(struck.size(), 2);
    EXPECT_EQ(struck[0].share, 0.8);
    EXPECT_EQ(struck[1].enemy, &enemy(1));
    EXPECT_EQ(struck[1].share, 0.5);
    // Only his own captaincy holds them together.
    ally(1).parameter.isFriendLeader = true;
    // Binding a friend's leader must not break the combination, which hangs on the captain alone.
    hinder(battle, ally(1), Counter::LeaderSkillBind, 1, outcome);
    EXPECT_TRUE(battle.field.isCombined());
    // The combination lasts one turn, after which ally 1 strikes a single enemy again. Two more
    // turns of rest bring the offer back.
    passTurn();
    EXPECT_EQ(struckBy(battle, ally(1), enemy(0)).size(), 1);
    EXPECT_EQ(offered(), CaptainEffect::None);
    passTurn();
    passTurn();
    EXPECT_EQ(offered(), CaptainEffect::Combine);
}

TEST_F(CaptainActionsTest, WhatWasSentToFellowsComesLater) {
    CharacterUniqueParameter& own = ally(1).uniqueParameter;
    own.zemaZemaTurns = 1;
    own.zemaZemaCaster = 0;
    // The three lists belong together by position: the one entry here means raised attack, twice
    // as strong, for three turns.
    own.zemaZemaSkillTypes = {static_cast<int>(EffectType::AttackUp)};
    own.zemaZemaCoefficients = {2};
    own.zemaZemaEffectTurns = {3};
    const AbnormalState& state = battle.field.status.state(StateKind::AttackUp);
    // Beginning a turn before the countdown delivers nothing. Only when the count has gone from 1
    // to 0 does the next beginning bring the state.
    beginTurn(battle, outcome);
    EXPECT_FALSE(state.isInForce());
    countDownSentEffects(battle);
    // What was put off to the same turn finds it there.
    AbnormalState later;
    later.casterTeam = Team::Allies;
    later.storedEffect = effect(EffectType::AttackUp, {{"turn", "1"}, {"coefficient", "1.2"}});
    battle.field.status.specifiedTurnBuff = true;
    battle.field.status.specifiedTurnAffectInfo = {later};
    beginTurn(battle, outcome);
    // Both states arrive in the same turn, and the sent one of 2 for three turns stands, not the
    // 1.2 for one turn.
    EXPECT_EQ(state.coefficient, 2);
    EXPECT_EQ(state.left(), 3);
}

}  // namespace
}  // namespace Quest
