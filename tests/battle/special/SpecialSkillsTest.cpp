/*
 * Checks the rules of special attacks on a bare battle, calling them directly instead of playing a
 * fight. Conditions decide whether a special is ready, and refreshReadiness writes the result to
 * the actors. useSpecial then puts effects into the battle's evaluators and field states, where
 * the damage and chain rules find them until forgetSpecials is called. Cooperations grow from the
 * row of taps kept in battle.taps, so the order of taps matters as much as who is tapped. A rush
 * is walked through with beginRush, nextRushStrike and endRush, in that order.
 */
#include "battle/special/SpecialSkills.h"

#include <gmock/gmock.h>

#include "battle/data/ConditionTypes.h"
#include "battle/data/PassiveEffects.h"
#include "battle/passives/Bonuses.h"
#include "battle/rules/Health.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/Turns.h"
#include "battle/special/Combination.h"
#include "battle/special/Cooperations.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/Readiness.h"
#include "battle/special/Rush.h"
#include "battle/special/SpecialActions.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

// Four allies of the attributes 1 to 4.
struct SpecialSkillsTest : TwoParties {
    SpecialSkillsTest() {
        add(Team::Allies, 3);
        for (int place = 0; place < 4; ++place) {
            // Attributes follow places, so a condition with the trademarks "[2,3]" means the
            // allies at places 1 and 2.
            ally(place).parameter.attribute = static_cast<Attribute>(1 + place);
        }
        // With a full health of 1000, a condition that asks for a share of 0.5 turns at 500.
        battle.field.status.teamHp = battle.field.status.totalMaxHp = 1000;
        battle.quest.waves.resize(1);
    }
    std::optional<Joined> tapOn(int place, Timing timing) {
        // The attack is recorded before the tap is linked, and only then is the row asked whether
        // it is complete. The result is empty as long as this tap completes nothing.
        battle.taps.alliesAttacks.push_back({.attacker = &ally(place), .timing = timing});
        linkTap(battle, timing);
        return completedBy(battle);
    }
};

TEST_F(SpecialSkillsTest, IsReadyOnlyWhileAllItsConditionsHold) {
    ally(0).hasLastTapSkill = true;
    // Two conditions at once: half the health, and two allies out of the attributes 2 and 3, which
    // are exactly those at places 1 and 2.
    ally(0).lastTapSkill.conditions = {condition(2, {{"greater_than_or_equal_to", "0.5"}}),
                                       condition(6, {{"trademarks", "[2,3]"}, {"min", "2"}})};
    EXPECT_TRUE(isSpecialReady(battle, ally(0), Special::LastTap));
    // 400 of 1000 is a share of 0.4 and fails the first condition alone.
    battle.field.status.teamHp = 400;
    EXPECT_FALSE(isSpecialReady(battle, ally(0), Special::LastTap));
    battle.field.status.teamHp = 1000;
    // Health is full again, but with one of the two allies blown away only one is left where two
    // are asked for.
    ally(1).abnormalState.blownTurns = 2;
    EXPECT_FALSE(isSpecialReady(battle, ally(0), Special::LastTap));
    ally(1).abnormalState.blownTurns = 0;
    // The owner has attribute 1 and is not among those the condition counts, so it is his own
    // binding that stops him here.
    ally(0).abnormalState.bindTurns = 1;
    EXPECT_FALSE(isSpecialReady(battle, ally(0), Special::LastTap));
    // An unknown condition never holds.
    ally(2).hasLastTapSkill = true;
    ally(2).lastTapSkill.conditions = {condition(77)};
    EXPECT_FALSE(isSpecialReady(battle, ally(2), Special::LastTap));
}

// One state never stands for another; only a counted damage cut is one as well.
TEST_F(SpecialSkillsTest, WaitsForTheStatesThatItNames) {
    using K = StateKind;
    // Each row puts one state in force and asks for the numbers in its texts. In the row with a
    // min of 2, the single state must not count twice, even though two numbers are listed.
    const struct {
        K inForce;
        Arguments::Texts texts;
        bool isReady;
    } cases[]{
        {K::Burn, {{"abnormal_types", "[180]"}}, false},
        {K::SuperBurn, {{"abnormal_types", "[97]"}}, false},
        {K::SuperBurn, {{"abnormal_types", "[180]"}}, true},
        {K::DamageCut, {{"abnormal_types", "[193]"}}, false},
        {K::CountedDamageCut, {{"abnormal_types", "[3]"}}, true},
        {K::CountedDamageCut, {{"abnormal_types", "[3,193]"}, {"min", "2"}, {"max", "9"}}, false},
        {K::CountedDamageCut, {{"abnormal_types", "[3]"}, {"is_evaluate_and", "1"}}, true},
    };
    ally(0).hasLastTapSkill = true;
    for (const auto& each : cases) {
        AbnormalState& state = putInForce(battle, each.inForce, 3);
        ally(0).lastTapSkill.conditions = {condition(4, each.texts)};
        EXPECT_EQ(isSpecialReady(battle, ally(0), Special::LastTap), each.isReady)
            << static_cast<int>(each.inForce) << " " << each.texts.begin()->second;
        // The reference leads into the battle, so this removes the state. Otherwise it would still
        // be in force for the next row.
        state = {};
    }
}

TEST_F(SpecialSkillsTest, RaisesChainAndDamageUntilTheTurnEnds) {
    ally(0).lastTapSkill.effects = {effect(5, {{"coefficient", "2"}}),
                                    effect(3, {{"value", "70"}})};
    useSpecial(battle, ally(0), ally(0), Special::LastTap, outcome);
    // The chain of 1.5 is doubled by the first effect.
    EXPECT_FLOAT_EQ(withSpecialChain(battle, 1.5f), 3);
    const auto damageAt = [&](Timing timing) {
        // The added damage depends on the timing of the owner's last tap: Perfect brings it, Late
        // does not.
        ally(0).lastTapTiming = timing;
        return specialDamage(battle,
                             {.attacker = ally(0), .target = enemy(0), .tap = Tap(), .count = 3});
    };
    // The amount is 70 as the effect gives it, not 210 for the count of 3.
    EXPECT_EQ(damageAt(Timing::Perfect), 70);
    EXPECT_EQ(damageAt(Timing::Late), 0);
    forgetSpecials(battle);
    EXPECT_FLOAT_EQ(withSpecialChain(battle, 1.5f), 1.5f);
}

// Whoever had that before him has struck with it.
TEST_F(SpecialSkillsTest, LetsEachOwnerStrikeAll) {
    for (const Special special : {Special::LastTap, Special::SuperCooperation}) {
        // Clears what the round before has left, so that the first ally is again the only owner
        // when he begins.
        battle.field.status.state(StateKind::WholeAttack) = {};
        ally(0).rushAttack.effects = ally(1).lastTapSkill.effects =
            ally(1).superCooperation.effects = {effect(7)};
        useSpecial(battle, ally(0), ally(0), Special::Rush, outcome);
        EXPECT_EQ(struckBy(battle, ally(0), enemy(0)).size(), 3u);
        // The state is in force by now, but it belongs to the first ally, so the second one still
        // strikes a single enemy.
        EXPECT_EQ(struckBy(battle, ally(1), enemy(0)).size(), 1u);
        useSpecial(battle, ally(1), ally(1), special, outcome);
        // A later use must add the new owner even though somebody else already holds the state.
        EXPECT_EQ(struckBy(battle, ally(1), enemy(0)).size(), 3u) << static_cast<int>(special);
    }
}

TEST_F(SpecialSkillsTest, ARushGoesOnWhileItsTapsAreTimedAndPaid) {
    Actor& rushing = ally(0);
    SkillConfig config;
    config.args = Arguments({{"tap_count", "4"}, {"consumed_hp_value", "300"}});
    rushing.rushAttack.configs = {config};
    // Plays one rush from begin to end and collects the motions of its strikes. The first timing
    // belongs to the tap that starts it, for which the callers pass None.
    const auto strikesOf = [&](std::initializer_list<Timing> timings) {
        std::vector<Motion> strikes;
        beginRush(battle, rushing);
        for (const Timing timing : timings) {
            strikes.push_back(nextRushStrike(battle, rushing, timing, outcome));
            // Rush4 closes a rush, whatever the number of strikes before it, so no further strike
            // is asked for.
            if (strikes.back() == Motion::Rush4) {
                break;
            }
        }
        endRush(battle);
        return strikes;
    };
    using enum Timing;
    // The third one would cost what is left.
    battle.field.status.teamHp = 850;
    EXPECT_THAT(strikesOf({None, RushPerfect, RushPerfect, RushPerfect}),
                testing::ElementsAre(Motion::Rush1, Motion::Rush2, Motion::Rush4));
    // Two prices of 300 have been paid: 850 - 600 = 250. That cannot pay a third, which is why the
    // rush ends although a tap is left.
    EXPECT_EQ(battle.field.status.teamHp, 250);
    EXPECT_TRUE(battle.field.status.shortenSkillTurnByTakenDamage) << "it counts as damage";
    battle.field.status.teamHp = 1000;
    // Health would do for another strike here; it is the timing that ends the rush with its second
    // one.
    EXPECT_THAT(strikesOf({None, Impossible}), testing::ElementsAre(Motion::Rush1, Motion::Rush4));
    // Without a number of taps there is one strike, not an endless row.
    rushing.rushAttack.configs.front().args = Arguments();
    EXPECT_THAT(strikesOf({None, RushPerfect}), testing::ElementsAre(Motion::Rush4));
}

TEST_F(SpecialSkillsTest, OnlyTapsOnTheLaterStrikesOfARushCount) {
    SkillConfig config;
    config.args = Arguments(Arguments::Texts{{"tap_count", "4"}});
    ally(0).rushAttack.configs = {config};
    beginRush(battle, ally(0));
    for (const Timing timing : {Timing::Perfect, Timing::RushPerfect, Timing::RushPerfect}) {
        nextRushStrike(battle, ally(0), timing, outcome);
    }
    // Three strikes have been asked for, but the Perfect that began the rush is not a tap on a
    // running one. Only the two RushPerfect are counted.
    EXPECT_EQ(battle.evaluators.rushRun.chainTaps, 2);
}

// A share of his attack, with all that the turn's taps have done to it.
TEST_F(SpecialSkillsTest, AddsAShareOfTheAttackAsItIsAfterTheTaps) {
    ally(1).parameter.isLeader = ally(1).leaderSkillEnabled = true;
    ally(1).leaderSkill.setEffects({effect(11, {{"value", "1"}, {"coefficient", "3"}})});
    ally(0).parameter.attack = ally(0).parameter.baseAttack = 1000;
    // Passives are set up after the captain's skill and the attack values are in place and before
    // the special is used, as the share has to include what the captain adds.
    setUpPassives(battle);
    ally(0).lastTapSkill.effects = {
        effect(2, {{"status_type", "attack"}, {"target_owner", "1"}, {"coefficient", "1"}})};
    battle.taps.tapResults = {Timing::Perfect};
    useSpecial(battle, ally(0), ally(0), Special::LastTap, outcome);
    // One Perfect tap lets the captain's factor of 3 work: 1000 * 3, of which the effect adds the
    // whole.
    EXPECT_EQ(battle.evaluators.lastTap.additionalAttack, 3000);
}

// The chain weakens all whose attack a super cooperation adds up, else only who strikes.
TEST_F(SpecialSkillsTest, AddsUpTheAttackThatTheChainLeaves) {
    AbnormalState& weak = putInForce(battle, StateKind::LowChainAttackDown, 3);
    weak.coefficient = 0.5;
    // No chain has been built up, so it lies under this limit and the weakening applies.
    weak.chainRateLimit = 9;
    for (int i = 0; i < 4; ++i) {
        ally(i).parameter.attack = ally(i).parameter.baseAttack = 1000;
    }
    const std::vector added{effect(2, {{"status_type", "attack"}, {"coefficient", "1"}})};
    ally(0).lastTapSkill.effects = ally(0).superCooperation.effects = added;
    useSpecial(battle, ally(0), ally(0), Special::LastTap, outcome);
    // The four attacks of 1000 are added up in full, since the last tap does not weaken those who
    // merely lend theirs.
    EXPECT_EQ(battle.evaluators.lastTap.additionalAttack, 4000);
    // Empties the first result, so that the two specials are measured apart.
    battle.evaluators.lastTap = {};
    useSpecial(battle, ally(0), ally(0), Special::SuperCooperation, outcome);
    // The same four attacks are halved before they are added: 4 * 500.
    EXPECT_EQ(battle.evaluators.superCooperation.additionalAttack, 2000);
}

// Its own blow, which comes first, is no attack.
TEST_F(SpecialSkillsTest, AddsAShareOfWhatAttacksHaveDealt) {
    ally(0).parameter.attack = ally(0).parameter.baseAttack = 700;
    Actor& marked = enemy(0);
    marked.parameter.health = marked.parameter.maxHealth = 1'000'000;
    // The enemy is set both as the party's target and as the ally's own, so that the single blow
    // is sure to land on him.
    battle.taps.targetActor = ally(0).target = &marked;
    ally(0).lastTapSkill.effects = {effect(1, {{"coefficient", "1"}, {"location", "single"}}),
                                    effect(3, {{"coefficient", "2"}})};
    // The turn has already seen damage by another ally. Of the two amounts given, 500 is the one
    // the share is taken from.
    countTurnDamage(battle, ally(1), 300, 500);
    useSpecial(battle, ally(0), ally(0), Special::LastTap, outcome);
    // Shows that the blow has really landed, without which the next check would prove nothing
    // about leaving it out.
    EXPECT_LT(marked.parameter.health, marked.parameter.maxHealth);
    // 500 * 2. Had the blow been counted too, the sum would be higher.
    EXPECT_EQ(battle.evaluators.lastTap.additionalDamage, 1000);
}

TEST_F(SpecialSkillsTest, AddsNothingWhereThePartyHasAllGoodStatesThatItMay) {
    ally(0).lastTapSkill.effects = {effect(3, {{"value", "70"}})};
    // A limit of 0 leaves no room for even one good state, so the use must come back empty and
    // leave no trace in the evaluators or on the field.
    putInForce(battle, StateKind::BuffLimit, 3).value = 0;
    EXPECT_TRUE(useSpecial(battle, ally(0), ally(0), Special::LastTap, outcome).empty());
    EXPECT_EQ(battle.evaluators.lastTap.additionalDamage, 0);
    EXPECT_FALSE(battle.field.status.isInForce(StateKind::LastTapUsed));
}

// Captains may turn his slot into another one with the first tap.
TEST_F(SpecialSkillsTest, AsksForTheSlotsWithWhichTheAttacksBegan) {
    ally(1).hasSuperCooperation = true;
    ally(1).superCooperation.conditions = {
        condition(6, {{"trademarks", "[1,2]"}, {"target_self", "1"}, {"min", "2"}})};
    ally(0).status.hasChanceSlot = true;
    ally(0).status.chanceSlot = Slot::Cooperation;
    refreshReadiness(battle, outcome);
    // Has to come while the slot is still Cooperation, because the slots of this moment are the
    // ones asked for later.
    beginAttacks(battle, ally(0));
    ally(0).status.chanceSlot = Slot::Power;
    // The first tap alone cannot reach the min of 2, so its result is not looked at.
    tapOn(0, Timing::Perfect);
    EXPECT_TRUE(tapOn(1, Timing::Perfect));
}

// Once it has struck, or the party has lost the health for it.
TEST_F(SpecialSkillsTest, CallsForNobodyWhenNoCooperationCanComeAnyMore) {
    ally(3).hasSuperCooperation = true;
    // A min of 1 lets a single matching tap complete the cooperation, provided half the health is
    // there.
    ally(3).superCooperation.conditions = {condition(2, {{"greater_than_or_equal_to", "0.5"}}),
                                           condition(6, {{"trademarks", "[1,2,3]"}, {"min", "1"}})};
    ally(0).status.hasChanceSlot = ally(2).status.hasChanceSlot = true;
    ally(0).status.chanceSlot = ally(2).status.chanceSlot = Slot::Cooperation;
    refreshReadiness(battle, outcome);
    EXPECT_TRUE(canStillJoin(battle, ally(3), ally(2)));
    battle.field.status.teamHp = 400;
    EXPECT_FALSE(canStillJoin(battle, ally(3), ally(2)));
    battle.field.status.teamHp = 1000;
    // This tap completes it at once. From then on the third ally has nothing left to join,
    // although his slot and the health would allow it.
    ASSERT_TRUE(tapOn(0, Timing::Perfect));
    EXPECT_FALSE(canStillJoin(battle, ally(3), ally(2)));
}

TEST_F(SpecialSkillsTest, ThoseWhoWereTappedOneAfterTheOtherStrikeTogether) {
    ally(3).hasSuperCooperation = true;
    ally(3).superCooperation.conditions = {condition(6, {{"trademarks", "[1,2]"}, {"min", "2"}})};
    refreshReadiness(battle, outcome);
    EXPECT_FALSE(ally(3).status.needSuperCooperationAttention) << "nobody has the slot for it";
    // The members are already known without a slot; only the call for attention waits for one.
    EXPECT_EQ(ally(3).status.superCooperationMembers.size(), 2);
    ally(0).status.hasChanceSlot = true;
    ally(0).status.chanceSlot = Slot::Cooperation;
    refreshReadiness(battle, outcome);
    // The player is called to look at it once.
    EXPECT_TRUE(std::exchange(ally(3).status.needSuperCooperationAttention, false));
    refreshReadiness(battle, outcome);
    EXPECT_FALSE(ally(3).status.needSuperCooperationAttention);
    const auto tap = [&](std::initializer_list<int> places) {
        // Forgets the row before, so every list of places is judged by itself. Only the result of
        // its last tap is returned.
        battle.taps.startAnew();
        std::optional<Joined> joined;
        for (const int place : places) {
            joined = tapOn(place, Timing::Perfect);
        }
        return joined;
    };
    ASSERT_TRUE(tap({0, 1}));
    EXPECT_EQ(tap({0, 1})->owner, &ally(3));
    // The ally at place 2 is not one of the asked attributes. Coming first he does no harm, but he
    // is not among the members either.
    EXPECT_EQ(tap({2, 0, 1})->members.size(), 2);
    EXPECT_FALSE(tap({0, 2, 1})) << "somebody else came between them";
    // Then the chips no longer call for it.
    for (const int first : {0, 2}) {
        battle.taps.startAnew();
        // An order of -1 means not tapped yet.
        battle.field.allies.each([](Actor& each) { each.status.tapOrder = -1; });
        EXPECT_TRUE(canStillJoin(battle, ally(3), ally(1)));
        tapOn(0, Timing::Perfect);
        // tapOn only links the tap, so the order is set by hand for canStillJoin to see who has
        // already gone.
        ally(0).status.tapOrder = 0;
        if (first == 2) {
            tapOn(2, Timing::Perfect);
        }
        // After place 0 alone, place 1 can still complete the pair. If place 2 was tapped in
        // between, the row is broken and the call must end.
        EXPECT_EQ(canStillJoin(battle, ally(3), ally(1)), first == 0);
    }
}

TEST_F(SpecialSkillsTest, ATapThatWasMissedBeginsTheRowAnew) {
    battle.quest.cooperations = {{.id = 1, .members = {1, 2}}};
    for (int i = 0; i < 4; ++i) {
        // Characters 1 and 2 of the cooperation are thus the allies at places 0 and 1.
        ally(i).parameter.characterId = 1 + i;
    }
    ally(1).status.hasChanceSlot = true;
    ally(1).status.chanceSlot = Slot::Cooperation;
    EXPECT_FALSE(tapOn(0, Timing::Late));
    // Both members have been tapped by now, but the Late one does not count towards the pair, so
    // it has to be started again.
    EXPECT_FALSE(tapOn(1, Timing::Good));
    EXPECT_FALSE(tapOn(0, Timing::Good));
    const std::optional<Joined> joined = tapOn(1, Timing::Good);
    ASSERT_TRUE(joined);
    // This is the position in the list of cooperations, not the id, which is 1.
    EXPECT_EQ(joined->cooperation, 0);
    EXPECT_FALSE(tapOn(1, Timing::Good)) << "it was complete";
}

TEST_F(SpecialSkillsTest, ASkillLetsAllJoinWhoAreTappedWell) {
    AbnormalState& state = battle.field.status.state(StateKind::SkillCooperation);
    state.turn = 1;
    state.casterIndex = 3;
    state.coefficients = {1, 2, 3, 4, 5, 6};
    EXPECT_FALSE(tapOn(0, Timing::None));
    // The row starts again with this ally in it: the one before him is dropped, but he himself
    // will be among the members.
    EXPECT_FALSE(tapOn(1, Timing::Late)) << "which begins anew";
    EXPECT_FALSE(tapOn(2, Timing::Perfect));
    const std::optional<Joined> joined = tapOn(3, Timing::Great);
    ASSERT_TRUE(joined);
    EXPECT_THAT(joined->members, testing::ElementsAre(&ally(1), &ally(2), &ally(3)));
    strengthenJoined(battle, *joined);
    // Three have joined, so the third of the coefficients is taken. If the row had kept the first
    // ally too, it would be 4.
    EXPECT_EQ(state.coefficient, 3);
}

TEST_F(SpecialSkillsTest, FellowsAddToASuperCooperationOfWhomTheyLike) {
    for (int i = 1; i < 4; ++i) {
        ally(i).hasFellowEffect = true;
        // The owner has attribute 1. That suits the fellow at place 1, while the one at place 2
        // asks for attribute 3 and stays out.
        ally(i).fellowEffect.conditions = {condition(1, {{"trademarks", i == 1 ? "[1]" : "[3]"}})};
        ally(i).fellowEffect.effects = {effect(8, {{"coefficient", "2"}, {"turn", "1"}})};
    }
    // Without conditions he adds to anybody's super cooperation.
    ally(3).fellowEffect.conditions.clear();
    EXPECT_THAT(fellowsOf(battle, ally(0)), testing::ElementsAre(&ally(1), &ally(3)));
    ally(1).abnormalState.bindTurns = 1;
    EXPECT_THAT(fellowsOf(battle, ally(0)), testing::ElementsAre(&ally(3)));
    useSpecial(battle, ally(0), ally(0), Special::SuperCooperation, outcome);
    // The fellow at place 1 is bound by now, so the stronger attack comes from the one at place 3.
    EXPECT_TRUE(battle.field.status.isInForce(StateKind::AttackUp));
}

TEST_F(SpecialSkillsTest, AFellowWhoHasNotStruckYetAddsABlowToTheMarkedEnemy) {
    Actor& marked = enemy(1);
    marked.parameter.health = marked.parameter.maxHealth = 5000;
    battle.taps.targetActor = &marked;
    ally(1).hasFellowEffect = true;
    ally(1).fellowEffect.effects = {effect(2, {{"value", "1000"}, {"location", "single"}})};
    useSpecial(battle, ally(0), ally(0), Special::SuperCooperation, outcome);
    // The fixed 1000 is taken from the marked enemy alone: 5000 - 1000.
    EXPECT_EQ(marked.parameter.health, 4000);
}

// He may lose the captaincy before the player has seen it.
TEST_F(SpecialSkillsTest, AnExceedSkillIsAnnouncedOnlyWhileItsOwnerLeads) {
    ally(0).usesExceedAttributeSkill = true;
    // The status is already the one that gets announced, so that only the lead is missing.
    ally(0).exceedAttributeSkill.exceedSkillStatus = ExceedStatus::PreReady;
    EXPECT_FALSE(announceExceed(battle));
    ally(0).parameter.isLeader = true;
    EXPECT_EQ(announceExceed(battle), &ally(0));
}

// Slots may count for more by themselves than by what all of them have in common.
TEST_F(SpecialSkillsTest, AnExceedSkillAsksWhatSlotsAreWorth) {
    ally(0).parameter.isLeader = ally(0).usesExceedAttributeSkill = true;
    ally(0).exceedAttributeSkill.exceedSkillStatus = ExceedStatus::Wait;
    ally(0).exceedAttributeSkill.conditions = {
        condition(19, {{"badstates", "[10]"}, {"coefficient_greater_than_or_equal_to", "1.5"}})};
    AbnormalState& state = putInForce(battle, StateKind::SlotFactorUp, 3);
    // The common factor of 2 would meet the 1.5 by itself. The round with 1.2 shows that the worth
    // of the single slots decides when they are given.
    state.coefficient = 2;
    for (const float worth : {1.2F, 1.6F}) {
        state.coefficients = {1, worth};
        EXPECT_EQ(isExceedReady(battle, ally(0)), worth > 1.5F);
    }
}

// The captain takes his first form for one attribute and the second for both.
TEST_F(SpecialSkillsTest, AnExceedSkillOfOneFormWaitsAnewOnceThatIsLeft) {
    Actor& captain = ally(0);
    captain.parameter.isLeader = captain.leaderSkillEnabled = true;
    captain.usesExceedAttributeSkill = true;
    captain.exceedAttributeSkill.exceedSkillStatus = ExceedStatus::Wait;
    captain.exceedAttributeSkill.conditions = {
        condition(ExceedConditionType::Form, {{"leader_skill_index", "1"}})};
    captain.leaderSkill.setEffects(
        {effect(CaptainEffect::TransformByExceed, {{"ex_trademarks", "[1]"}}),
         effect(CaptainEffect::TransformByExceed, {{"ex_trademarks_count", "2"}})});
    setUpPassives(battle);
    std::vector<Attribute>& active = battle.field.status.exceedAttributes;
    // From the first form the captain once falls back to none, as no attribute is active, and once
    // moves on to the second, as two are.
    for (const std::vector<Attribute>& next :
         {std::vector<Attribute>(), {Attribute::Power, Attribute::Speed}}) {
        // Each round begins in the first form, so the second one also shows that a skill which had
        // to wait can get ready again.
        active = {Attribute::Power};
        refreshReadiness(battle, outcome);
        EXPECT_EQ(captain.exceedSkill().exceedSkillStatus, ExceedStatus::PreReady);
        active = next;
        refreshReadiness(battle, outcome);
        EXPECT_EQ(captain.exceedSkill().exceedSkillStatus, ExceedStatus::Wait) << next.size();
    }
}

// It was settled who adds to it when it began.
TEST_F(SpecialSkillsTest, WhomASuperCooperationFreesAddsNothingToIt) {
    // This effect frees the fellow from his binding in the course of the very special that he
    // might add to.
    ally(0).superCooperation.effects = {effect(8, {{"effect_type", "22"}, {"turn", "9"}})};
    ally(1).hasFellowEffect = true;
    ally(1).fellowEffect.effects = {effect(8, {{"coefficient", "2"}, {"turn", "1"}})};
    ally(1).abnormalState.bindTurns = 1;
    useSpecial(battle, ally(0), ally(0), Special::SuperCooperation, outcome);
    EXPECT_EQ(ally(1).abnormalState.bindTurns, 0);
    // He is free now, but he was bound when the special began, so his stronger attack must be
    // missing.
    EXPECT_FALSE(battle.field.status.isInForce(StateKind::AttackUp));
}

}  // namespace
}  // namespace Quest
