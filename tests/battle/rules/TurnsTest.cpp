/*
 * Checks what changes where waves and turns begin and end, when skills are booked, and when a
 * fallen party stands up again by a payment or a skill. The tests call steps such as beginWave,
 * beginTurn, endTurn, endEnemyTurn and leaveWave themselves, on the battle and the outcome of the
 * fixture. Which of them a test calls, and in which order, therefore decides the numbers it
 * expects. States of both sides lie in the status of the field, while forms, binds and gauges lie
 * with the single actors.
 */
#include "battle/rules/Turns.h"

#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/rules/Counters.h"
#include "battle/rules/NewState.h"
#include "battle/rules/SkillUses.h"
#include "battle/rules/StateEnds.h"
#include "battle/special/VersusGauge.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

struct TurnsTest : TwoParties {
    TurnsTest() {
        // Gives beginWave a wave to begin; the party starts unhurt with 1000 of 1000.
        battle.quest.waves.resize(1);
        battle.field.status.totalMaxHp = battle.field.status.teamHp = 1000;
    }
};

TEST_F(TurnsTest, SomeEnemiesComeWithStates) {
    enemy(1).hasInitialSkill = true;
    enemy(1).initialSkill.effects = {{static_cast<int>(EffectType::DefenseUp), "",
                                      Arguments(Arguments::Texts{{"turn", "3"}, {"value", "50"}})}};
    beginWave(battle, outcome);
    // The effect's 3 turns are all left, so beginning the wave doesn't already use one up.
    EXPECT_EQ(battle.field.status.state(StateKind::DefenseUp).left(), 3);
}

TEST_F(TurnsTest, WhoFaintedRaisesTheNextDamageAlsoInTheNextWave) {
    battle.memory.faintFactor = 1.5;
    // The souls are the counterpart: a new wave clears them from the same memory in which the
    // factor has to stay.
    battle.memory.souls = 3;
    beginWave(battle, outcome);
    EXPECT_EQ(battle.memory.faintFactor, 1.5);
    EXPECT_EQ(battle.memory.souls, 0);
}

// What was put off has struck as the turn began, and nobody was tapped.
TEST_F(TurnsTest, RememberTheirDamageAlsoWithoutATap) {
    // The 0 comes second on purpose. It has to overwrite the 5000, so a turn without damage is
    // remembered as such and doesn't keep the number of the turn before.
    for (const int64_t damage : {5000, 0}) {
        beginTurn(battle, outcome);
        battle.taps.damage.total = damage;
        noteTurnDamage(battle);
        endTurn(battle, outcome);
        EXPECT_EQ(battle.field.status.lastTurnDamage, damage);
    }
}

TEST_F(TurnsTest, TheEnemiesOpeningIsNoTurnForTheMap) {
    battle.quest.mapEffect.turn.effects.resize(1);
    battle.progress.mapEffectTurns = {0};
    // The expected count happens to equal the loop's value: with waveTurns 0 the counter stays at
    // 0, and with 1 it rises from 0 to 1.
    for (const int turn : {0, 1}) {
        battle.progress.waveTurns = turn;
        endEnemyTurn(battle, outcome);
        EXPECT_EQ(battle.progress.mapEffectTurns.front(), turn);
    }
}

TEST_F(TurnsTest, ABoundShipLendsTheCrewNoHealth) {
    battle.quest.shipReinforcement.staminaBuff = 500;
    // The ship's health has to be in the total before it is read as the whole. After that setState
    // and endState must adjust the total themselves, as nothing here refreshes it again. Three
    // members lose 500 each, which makes 1500.
    refreshBonuses(battle, outcome);
    const int64_t whole = battle.field.status.totalMaxHp;
    const auto bind = effect(EffectType::ShipBind, {{"turn", "2"}});
    ASSERT_TRUE(setState(battle, enemy(0), bind, outcome));
    EXPECT_EQ(battle.field.status.totalMaxHp, whole - 3 * 500);
    endState(battle, StateKind::ShipBind, outcome);
    EXPECT_EQ(battle.field.status.totalMaxHp, whole);
}

TEST_F(TurnsTest, ABrokenBarrierStandsUpAgainWhileItLasts) {
    Barrier& barrier = enemy(0).abnormalState.barrier;
    // Each end of the enemies' turn takes one of the 2 turns. After the first one is left, so the
    // count goes from 0 back to startCount, 3. After the second none is left, and the broken
    // barrier stays at 0.
    barrier.turns = 2;
    barrier.startCount = 3;
    endEnemyTurn(battle, outcome);
    EXPECT_EQ(barrier.count, 3);
    barrier.count = 0;
    endEnemyTurn(battle, outcome);
    EXPECT_EQ(barrier.count, 0);
}

TEST_F(TurnsTest, AFormThatIsBoundToAStateEndsWhenSomebodyTakesThat) {
    CharacterForm& form = ally(1).uniqueAbnormalState;
    form.transformTurns = 3;
    form.transformType = static_cast<int>(EffectType::GenericTransform);
    form.transformLinkAbnormalStates = {static_cast<int>(StateKind::AttackUp)};
    // The form ends only if three things come together: the state is one of those it is linked to,
    // the state carries the link flag, and it was taken before its time was up. Each of the first
    // three cases misses one of them. The case that ends the form has to be last, since
    // transformTurns isn't set again between the cases.
    const struct {
        StateKind kind;
        bool isLinked;
        bool isTimeUp;
        int turnsLeft;
    } cases[]{{StateKind::HealingUp, true, false, 3},
              {StateKind::AttackUp, false, false, 3},
              {StateKind::AttackUp, true, true, 3},
              {StateKind::AttackUp, true, false, 0}};
    for (const auto& each : cases) {
        putInForce(battle, each.kind, 1).obliterateLinkTransform = each.isLinked;
        endState(battle, each.kind, outcome, each.isTimeUp);
        EXPECT_EQ(form.transformTurns, each.turnsLeft) << each.isLinked << each.isTimeUp;
    }
}

TEST_F(TurnsTest, AFormThatIsBoundToAStateOutlivesItsLastUse) {
    const struct {
        StateKind kind;
        // Each case names the step that uses its state up: hits, the change of waves or damage
        // dealt. A lambda fits in only as long as it captures nothing, because this is a plain
        // function pointer.
        void (*wears)(Battle& battle, Outcome& outcome);
        bool bursts;
    } cases[]{
        {StateKind::CountedEvasion, countDownByHits, false},
        {StateKind::HealingUp, countDownWaveStates, false},
        {StateKind::AttackUp,
         [](Battle& battle, Outcome& outcome) { countDownByDamage(battle, 500, outcome); }, true},
    };
    for (const auto& each : cases) {
        CharacterForm& form = ally(1).uniqueAbnormalState;
        form.transformTurns = 9;
        form.transformType = static_cast<int>(EffectType::GenericTransform);
        form.transformLinkAbnormalStates = {static_cast<int>(each.kind)};
        AbnormalState& state = putInForce(battle, each.kind, 1);
        // Both flags are set for all three kinds, so the results differ only by the way in which a
        // state wears off. Only the state used up by damage also asks to be obliterated.
        state.obliterateLinkTransform = state.untilGiveDamageUsed = true;
        state.isBattle = each.kind == StateKind::HealingUp;
        // The damage of 500 meets this condition exactly, and that is already enough to end the
        // state.
        state.hpCondition = each.kind == StateKind::AttackUp ? 500 : 0;
        each.wears(battle, outcome);
        EXPECT_FALSE(state.isInForce()) << static_cast<int>(each.kind);
        EXPECT_EQ(form.transformTurns, 9) << static_cast<int>(each.kind);
        EXPECT_EQ(state.obliterateRequested, each.bursts) << static_cast<int>(each.kind);
    }
}

TEST_F(TurnsTest, AGuardAgainstPoisonHoldsUntilThePartysNextTurn) {
    battle.memory.healthGuard = 0.5;
    // The change of waves comes between the guard and the party's next turn. Memory that was
    // cleared as a whole with a wave would lose the guard too early.
    leaveWave(battle, outcome);
    beginWave(battle, outcome);
    EXPECT_EQ(battle.memory.healthGuard, 0.5);
    beginTurn(battle, outcome);
    EXPECT_EQ(battle.memory.healthGuard, 0);
}

TEST_F(TurnsTest, WhoeverPaysIsFreeAndBeginsToSaveAndCountAnew) {
    // With 9 turns the bind can't have run out by the one turn that a payment lets pass; it has to
    // be taken away.
    const auto bind = effect(EffectType::ShipBind, {{"turn", "9"}});
    ASSERT_TRUE(setState(battle, enemy(0), bind, outcome));
    ally(0).hasSkill = true;
    ally(0).skill.shortenedTurns = 7;
    ally(0).status.totalStockDamage = 500;
    ally(0).abnormalState.fainted = true;
    battle.field.status.hpExtra = 500;
    continueBattle(battle, outcome);
    EXPECT_FALSE(battle.field.status.isInForce(StateKind::ShipBind));
    EXPECT_EQ(ally(0).skill.shortenedTurns, 0);
    EXPECT_EQ(ally(0).status.totalStockDamage, 0);
    EXPECT_FALSE(ally(0).abnormalState.fainted);
    EXPECT_EQ(battle.field.status.hpExtra, 0);
}

TEST_F(TurnsTest, WhoeverPaysGetsBackAllHealthThatSkillsHadTaken) {
    battle.field.status.teamHp = 0;
    battle.field.status.decreasedMaxHp = 700;
    continueBattle(battle, outcome);
    // This is neither the 1000 of the fixture nor 1000 + 700, so the payment doesn't just refill
    // the old total or add what was taken to it.
    EXPECT_EQ(battle.field.status.teamHp, 1500);
}

TEST_F(TurnsTest, WhoeverPaysNoLongerMissesACountDown) {
    TeamStatus& party = battle.field.status;
    // The revival comes first and lets the countdown strike at the next beginTurn, which puts
    // AttackUp in force for 3 turns. The payment in the second round therefore has to end that
    // state as well as drop the new countdown, or the expectation would fail.
    for (const bool isPaid : {false, true}) {
        party.countdownEffects = {{static_cast<int>(EffectType::AttackUp), "",
                                   Arguments(Arguments::Texts{{"turn", "3"}, {"value", "50"}})}};
        party.countdownActive = true;
        isPaid ? continueBattle(battle, outcome) : reviveParty(battle, outcome);
        beginTurn(battle, outcome);
        EXPECT_EQ(party.isInForce(StateKind::AttackUp), !isPaid);
    }
}

// A turn passes for the states only.
TEST_F(TurnsTest, WhoeverPaysFindsBarriersAndGaugesAsTheyWere) {
    Barrier& barrier = enemy(0).abnormalState.barrier;
    // count is left at 0. If a payment ended the enemies' turn in full, the barrier would stand up
    // again with 3.
    barrier.turns = barrier.startCount = 3;
    VersusSkill& skill = ally(0).versusSkill;
    ally(0).hasVersusSkill = true;
    skill.gauge = skill.gaugeMax = 4;
    skill.coolTime = 4;
    skill.startCooling();
    putInForce(battle, StateKind::EnemyPoison, 3);
    continueBattle(battle, outcome);
    EXPECT_EQ(barrier.count, 0);
    EXPECT_EQ(skill.gauge, 4);
    EXPECT_EQ(battle.field.status.state(StateKind::EnemyPoison).left(), 2);
}

// It can be strengthened again, and nobody takes revenge for what had felled it.
TEST_F(TurnsTest, APartyThatStandsUpLeavesTheRoundBehind) {
    // Both ways of standing up have the same signature and are held to the same rule. The two
    // values are set again in each round, because the first rise has cleared them.
    for (const auto rise : {continueBattle, reviveParty}) {
        battle.field.status.noAdvantages = true;
        battle.field.status.damageSinceAfterAttack = 500;
        rise(battle, outcome);
        EXPECT_FALSE(battle.field.status.noAdvantages);
        EXPECT_EQ(battle.field.status.damageSinceAfterAttack, 0);
    }
}

TEST_F(TurnsTest, WhatAFormLeavesBehindComesThoughTheRoundRefusedIt) {
    battle.field.status.noAdvantages = true;
    CharacterForm& form = ally(0).uniqueAbnormalState;
    // The revival uses up the last turn of the form, and the effects it leaves behind are applied.
    // This works only if noAdvantages is lifted before the form ends, since that flag would refuse
    // the AttackUp.
    form.skillTransformTurns = 1;
    form.transformEffects = {effect(EffectType::AttackUp, {{"turn", "3"}, {"value", "50"}})};
    reviveParty(battle, outcome);
    EXPECT_TRUE(battle.field.status.isInForce(StateKind::AttackUp));
}

// A captain changes slots while a skill counts that had begun by itself.
TEST_F(TurnsTest, WhoeverPaysDrawsSlotsThatGoByNoSkillOfThatRound) {
    // With a single slot to draw, chance plays no part: 1 is Power. If skill 7 still counted as
    // used, the captain's effect would turn the 1 into 2 and the expectation would fail.
    battle.quest.chanceSlotRates = {{1, 1}};
    Actor& captain = ally(0);
    captain.parameter.isLeader = captain.leaderSkillEnabled = captain.hasSkill = true;
    captain.skill.skillId = 7;
    captain.leaderSkill.setEffects(
        {effect(CaptainEffect::AutoSlotConvert, {{"from", "[1]"}, {"to", "[2]"}})});
    captain.leaderSkill.conditions = {
        condition(PassiveConditionType::UsedSkills, {{"skill_ids", "[7]"}})};
    setUpPassives(battle);
    // Books skill 7 as used, which meets the captain's condition until the payment clears the
    // round.
    bookOwnAccord(battle, captain, outcome);
    continueBattle(battle, outcome);
    EXPECT_EQ(ally(1).status.chanceSlot, Slot::Power);
}

TEST_F(TurnsTest, AJumpLastsThroughTheTurnThatWinsAWaveAfterItsEnd) {
    int& turns = ally(0).uniqueAbnormalState.jumpTurns;
    turns = 2;
    // The end of the turn takes the jump from 2 to 1, and leaving the wave afterwards must not
    // take a second one. The next full turn then brings it to 0.
    endTurn(battle, outcome);
    leaveWave(battle, outcome);
    EXPECT_EQ(turns, 1);
    beginTurn(battle, outcome);
    endTurn(battle, outcome);
    EXPECT_EQ(turns, 0);
}

TEST_F(TurnsTest, OnlyThoseWhoAreThereGainTheTurnsDamage) {
    ally(1).abnormalState.blownTurns = 2;
    // Whoever is there gains the whole 500, not a share of it; ally(1), blown away, gains nothing.
    battle.taps.damage.total = 500;
    battle.marks.firstAttackRequested = true;
    settleAttacks(battle);
    EXPECT_EQ(ally(0).status.totalNormalDamage, 500);
    EXPECT_EQ(ally(1).status.totalNormalDamage, 0);
}

TEST_F(TurnsTest, ALimitOfSkillsCountsAllThatFollowItsCasting) {
    TeamStatus& party = battle.field.status;
    // Booked before the limit is in force, this use doesn't count, so the first skill in the loop
    // gives 1 and not 2. The ship raises it to 2, while Exceed and Versus leave it there.
    bookSkill(battle, ally(0), SkillKind::Skill, outcome);
    putInForce(battle, StateKind::SkillLimit, 3).count = 3;
    for (const auto& [kind, uses] : {std::pair{SkillKind::Skill, 1},
                                     {SkillKind::Ship, 2},
                                     {SkillKind::Exceed, 2},
                                     {SkillKind::Versus, 2}}) {
        bookSkill(battle, ally(0), kind, outcome);
        EXPECT_EQ(party.turnSkillUses, uses) << static_cast<int>(kind);
    }
    reviveParty(battle, outcome);
    EXPECT_EQ(party.turnSkillUses, 0) << "the same turn may go on";
}

TEST_F(TurnsTest, ASkillThatRevivesThePartyEndsTheTurnInWhichItFell) {
    // The bind loses a turn only if the party fell after its attack, going from 2 to 1.
    // persistRandom moves on from 5 to 6 whatever the reason. Both are set again in each round.
    for (const auto& [reason, left] : {std::pair{GameOverReason::AtTurnStart, 2},
                                       {GameOverReason::BeforeAttack, 2},
                                       {GameOverReason::AfterAttack, 1}}) {
        battle.field.status.gameOverReason = reason;
        CharacterAbnormalState& own = ally(0).abnormalState;
        own.bindTurns = 2;
        own.persistRandom = 5;
        reviveParty(battle, outcome);
        EXPECT_EQ(own.bindTurns, left) << static_cast<int>(reason);
        EXPECT_EQ(own.persistRandom, 6) << static_cast<int>(reason);
    }
}

TEST_F(TurnsTest, OnlyWhoUsesHisSkillHimselfHasToWaitForItAgain) {
    for (const bool isOccasion : {false, true}) {
        ally(0).skill.interval = 9;
        ally(0).skill.remainingTurns = 0;
        // spendCharge sets the wait back to the interval of 9, while a skill that begins by itself
        // leaves it at 0.
        isOccasion ? bookOwnAccord(battle, ally(0), outcome) : spendCharge(ally(0));
        EXPECT_EQ(ally(0).skill.remainingTurns, isOccasion ? 0 : 9);
    }
}

// Their points come with each new wave and each turn that has passed, not with a payment.
TEST_F(TurnsTest, VersusGaugesFillWithTurnsAndWaves) {
    // A point comes where a wave or a turn has really passed. The flag passed to leaveWave and
    // beginWave marks a wave won by the partner and brings none, and a revival brings one only if
    // the party fell after its attack.
    const struct {
        const char* name;
        void (*passes)(Battle& battle, Outcome& outcome);
        GameOverReason reason;
        int points;
    } cases[]{
        {"a wave won by skills",
         [](Battle& battle, Outcome& outcome) {
             leaveWave(battle, outcome);
             beginWave(battle, outcome);
         },
         GameOverReason::None, 1},
        {"a wave won by the partner",
         [](Battle& battle, Outcome& outcome) {
             leaveWave(battle, outcome, true);
             beginWave(battle, outcome, true);
         },
         GameOverReason::None, 0},
        {"a turn", endEnemyTurn, GameOverReason::None, 1},
        {"a payment", continueBattle, GameOverReason::AfterAttack, 0},
        {"a revival after the attack", reviveParty, GameOverReason::AfterAttack, 1},
        {"a revival before it", reviveParty, GameOverReason::BeforeAttack, 0},
    };
    for (const auto& each : cases) {
        // Each case starts from the same turn, wave and empty gauge, whatever the one before has
        // moved. gaugeMax of 9 leaves room, so a missing point can't come from a full gauge.
        battle.progress.battleTurns = battle.progress.wave = 1;
        ally(0).hasVersusSkill = true;
        VersusSkill& skill = ally(0).versusSkill;
        skill.conditions = {condition(VersusEvent::TurnPassed)};
        skill.gaugeMax = 9;
        skill.gauge = 0;
        battle.field.status.gameOverReason = each.reason;
        each.passes(battle, outcome);
        EXPECT_EQ(skill.gauge, each.points) << each.name;
    }
}

TEST_F(TurnsTest, EachSkillUsesUpOneOfSoMany) {
    AbnormalState& limit = putInForce(battle, StateKind::CountedSkills, 9);
    limit.stockCount = 2;
    // The third use finds the stock at 0 and must not take it below.
    for (const int left : {1, 0, 0}) {
        bookSkill(battle, ally(0), SkillKind::Skill, outcome);
        EXPECT_EQ(limit.stockCount, left);
    }
    // The one that has just set it doesn't count.
    limit.stockCount = 2;
    battle.memory.latestSkill.begunStates = {StateKind::CountedSkills};
    bookSkill(battle, ally(0), SkillKind::Skill, outcome);
    EXPECT_EQ(limit.stockCount, 2);
}

TEST_F(TurnsTest, WhoHoldsNothingDrawsASlotAndKeptOnesWaitForTheirOwner) {
    battle.memory.chanceSlotEnabled = true;
    ally(0).status.hasChanceSlot = ally(1).status.hasChanceSlot = true;
    ally(0).status.chanceSlot = Slot::Blank;
    ally(1).status.chanceSlot = Slot::Power;
    // ally(1) is away for longer than the turn that ends here, so his counter stands still at 2,
    // while that of ally(2), who is there, falls to 1.
    ally(1).abnormalState.blownTurns = 5;
    battle.quest.chanceSlotRates = {{1, 1}};
    setTurns(ally(1), Counter::KeptSlot, 2);
    setTurns(ally(2), Counter::KeptSlot, 2);
    endTurn(battle, outcome);
    endEnemyTurn(battle, outcome);
    EXPECT_NE(ally(0).status.chanceSlot, Slot::Blank);
    EXPECT_EQ(turnsOf(ally(1), Counter::KeptSlot), 2);
    EXPECT_EQ(turnsOf(ally(2), Counter::KeptSlot), 1);
}

TEST_F(TurnsTest, ConditionsSeeThePartysHealthAsTheLastSkillHasLeftIt) {
    // Changing teamHp doesn't touch conditionHp; booking the skill carries the 600 over.
    battle.field.status.teamHp = 600;
    bookSkill(battle, ally(0), SkillKind::Skill, outcome);
    EXPECT_EQ(battle.field.status.conditionHp, 600);
}

}  // namespace
}  // namespace Quest
