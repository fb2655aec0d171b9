#include "battle/rules/Turns.h"

#include "battle/rules/StateEnds.h"
#include "tests/battle/InForce.h"
#include "tests/kit/TwoParties.h"

namespace Quest {
namespace {

struct TurnsTest : TwoParties {
    TurnsTest() {
        battle.quest.waves.resize(1);
        battle.field.status.totalMaxHp = battle.field.status.teamHp = 1000;
    }
};

TEST_F(TurnsTest, SomeEnemiesComeWithStates) {
    enemy(1).hasInitialSkill = true;
    enemy(1).initialSkill.effects = {{static_cast<int>(EffectType::DefenseUp), "",
                                      Arguments(Arguments::Texts{{"turn", "3"}, {"value", "50"}})}};
    beginWave(battle, outcome);
    EXPECT_EQ(battle.field.status.state(StateKind::DefenseUp).left(), 3);
}

TEST_F(TurnsTest, WhoFaintedRaisesTheNextDamageAlsoInTheNextWave) {
    battle.memory.faintFactor = 1.5;
    battle.memory.souls = 3;
    beginWave(battle, outcome);
    EXPECT_EQ(battle.memory.faintFactor, 1.5);
    EXPECT_EQ(battle.memory.souls, 0);
}

TEST_F(TurnsTest, TheEnemiesOpeningIsNoTurnForTheMap) {
    battle.quest.mapEffect.turn.effects.resize(1);
    battle.progress.mapEffectTurns = {0};
    for (const int turn : {0, 1}) {
        battle.progress.waveTurns = turn;
        endEnemyTurn(battle, outcome);
        EXPECT_EQ(battle.progress.mapEffectTurns.front(), turn);
    }
}

TEST_F(TurnsTest, ABrokenBarrierStandsUpAgainWhileItLasts) {
    Barrier& barrier = enemy(0).abnormalState.barrier;
    barrier.turns = 2;
    barrier.startCount = 3;
    endEnemyTurn(battle, outcome);
    EXPECT_EQ(barrier.count, 3);
    barrier.count = 0;
    endEnemyTurn(battle, outcome);
    EXPECT_EQ(barrier.count, 0);
}

TEST_F(TurnsTest, AFormThatIsBoundToAStateEndsWithIt) {
    CharacterForm& form = ally(1).uniqueAbnormalState;
    form.transformTurns = 3;
    form.transformType = static_cast<int>(EffectType::GenericTransform);
    form.transformLinkAbnormalStates = {static_cast<int>(StateKind::AttackUp)};
    for (const StateKind kind : {StateKind::HealingUp, StateKind::AttackUp}) {
        putInForce(battle, kind, 1);
        endState(battle, kind, outcome);
        EXPECT_EQ(form.transformTurns, kind == StateKind::AttackUp ? 0 : 3);
    }
}

TEST_F(TurnsTest, WhoeverPaysBeginsWithoutWhatSkillsHaveSaved) {
    ally(0).status.totalStockDamage = 500;
    ally(0).skill.shortenedTurns = 7;
    ally(0).abnormalState.fainted = true;
    continueBattle(battle, outcome);
    EXPECT_EQ(ally(0).status.totalStockDamage, 0);
    EXPECT_FALSE(ally(0).abnormalState.fainted);
    // The turn that begins then charges again.
    EXPECT_LE(ally(0).skill.shortenedTurns, 1);
}

TEST_F(TurnsTest, WhoeverPaysGetsBackAllHealthThatSkillsHadTaken) {
    battle.field.status.teamHp = 0;
    battle.field.status.decreasedMaxHp = 700;
    continueBattle(battle, outcome);
    EXPECT_EQ(battle.field.status.teamHp, 1500);
}

TEST_F(TurnsTest, WhoeverPaysNoLongerMissesACountDown) {
    TeamStatus& party = battle.field.status;
    for (const bool isPaid : {false, true}) {
        party.countdownEffects = {{static_cast<int>(EffectType::AttackUp), "",
                                   Arguments(Arguments::Texts{{"turn", "3"}, {"value", "50"}})}};
        party.countdownActive = true;
        isPaid ? continueBattle(battle, outcome) : reviveParty(battle, outcome);
        beginTurn(battle, outcome);
        EXPECT_EQ(party.isInForce(StateKind::AttackUp), !isPaid);
    }
}

TEST_F(TurnsTest, ASkillThatRevivesThePartyEndsTheTurnInWhichItFell) {
    for (const auto& [reason, left] : {std::pair{GameOverReason::AtTurnStart, 2},
                                       {GameOverReason::BeforeAttack, 2},
                                       {GameOverReason::AfterAttack, 1}}) {
        battle.field.status.gameOverReason = reason;
        ally(0).abnormalState.bindTurns = 2;
        reviveParty(battle, outcome);
        EXPECT_EQ(ally(0).abnormalState.bindTurns, left) << static_cast<int>(reason);
    }
}

TEST_F(TurnsTest, OnlyWhoUsesHisSkillHimselfHasToWaitForItAgain) {
    for (const bool isOccasion : {false, true}) {
        ally(0).skill.interval = 9;
        ally(0).skill.remainingTurns = 0;
        isOccasion ? bookOwnAccord(battle, ally(0), outcome) : spendCharge(ally(0));
        EXPECT_EQ(ally(0).skill.remainingTurns, isOccasion ? 0 : 9);
    }
}

TEST_F(TurnsTest, ConditionsSeeThePartysHealthAsTheLastSkillHasLeftIt) {
    battle.field.status.teamHp = 600;
    bookSkill(battle, ally(0), SkillKind::Skill, outcome);
    EXPECT_EQ(battle.field.status.conditionHp, 600);
}

}  // namespace
}  // namespace Quest
