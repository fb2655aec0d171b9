/*
 * Follows states from the effect that asks for them to their end. The choice of kind is made by
 * stateOf, setState enters it, and countDownStates, cure or endState take it out again. The states
 * of both sides lie in one status of the field, so the kind itself tells whose it is, as with
 * AttackUp and EnemyAttackUp. Hindrances of single characters are kept apart as counters, through
 * hinder and relieve.
 */
#include "battle/rules/NewState.h"

#include "battle/rules/Counters.h"
#include "battle/rules/StateEnds.h"
#include "tests/battle/InForce.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/TwoParties.h"

using namespace Quest;
using K = StateKind;

namespace {

struct NewState : TwoParties {
    NewState() { battle.marks.hasAttackedForTurnCountdown = false; }

    bool give(EffectType type, Arguments::Texts texts, bool isByEnemy = false) {
        // Adds a length of two turns only if the test gave none, since emplace leaves an existing
        // key alone.
        texts.emplace("turn", "2");
        return setState(battle, isByEnemy ? enemy(0) : ally(0), effect(type, texts), outcome);
    }
    AbnormalState& state(K kind) { return battle.field.status.state(kind); }
};

}  // namespace

TEST_F(NewState, DependsOnTheSideAndOnWhatResistsIt) {
    struct Case {
        EffectType type;
        bool isByEnemy;
        K inForce;
        K expected;
    };
    // The same Immunity stops an ally's poison but not an enemy's, and turns an enemy's Bind into
    // Delay. ForcedDefenseDown gets past the resistance that stops DefenseDown, and MaxHpPoison
    // finds no place beside EnemyPoison.
    for (const Case& given : {
             Case{EffectType::AttackUp, false, K::None, K::AttackUp},
             Case{EffectType::AttackUp, true, K::None, K::EnemyAttackUp},
             Case{EffectType::Poison, false, K::None, K::EnemyPoison},
             Case{EffectType::Poison, false, K::NoPoison, K::None},
             Case{EffectType::Poison, false, K::Immunity, K::None},
             Case{EffectType::Poison, true, K::Immunity, K::Poison},
             Case{EffectType::Bind, true, K::Immunity, K::Delay},
             Case{EffectType::DefenseDown, false, K::NoDefenseDown, K::None},
             Case{EffectType::ForcedDefenseDown, false, K::NoDefenseDown, K::DefenseDown},
             Case{EffectType::MaxHpPoison, false, K::EnemyPoison, K::None},
             Case{EffectType::Damage, false, K::None, K::None},
         }) {
        // Only the resisting state is put in force; stateOf merely names a kind, so nothing else
        // has to be undone after a case.
        state(given.inForce).turn = 1;
        EXPECT_EQ(stateOf(battle, given.isByEnemy ? enemy(0) : ally(0), effect(given.type)),
                  given.expected)
            << static_cast<int>(given.type) << " " << static_cast<int>(given.inForce);
        // Without this the resistance would still be in force for the cases that follow.
        state(given.inForce).turn = 0;
    }
}

TEST_F(NewState, GoesToTheSideThatItsEffectNames) {
    // In these rows team 0 means the user's own side, while 1 means the allies and 2 the enemies
    // whoever uses the effect.
    const struct {
        EffectType type;
        const char* team;
        K byAlly;
        K byEnemy;
    } cases[]{
        {EffectType::AttackUp, "0", K::AttackUp, K::EnemyAttackUp},
        {EffectType::AttackUp, "1", K::AttackUp, K::AttackUp},
        {EffectType::DamageCut, "0", K::DamageCut, K::EnemyDamageCut},
        {EffectType::DamageCut, "1", K::DamageCut, K::DamageCut},
        {EffectType::DamageCut, "2", K::EnemyDamageCut, K::EnemyDamageCut},
    };
    for (const auto& each : cases) {
        const SkillEffect change = effect(each.type, {{"target_team", each.team}});
        EXPECT_EQ(stateOf(battle, ally(0), change), each.byAlly) << each.team;
        EXPECT_EQ(stateOf(battle, enemy(0), change), each.byEnemy) << each.team;
    }
}

TEST_F(NewState, CanBeWorthSomethingForWhomItDoesNotName) {
    for (const char* const strengths : {"[2,0,0,0]", "[0,0,0,2]"}) {
        const SkillEffect strength =
            effect(EffectType::AttackUp, {{"character_types", "[3]"},
                                          {"trademarks", "[3]"},
                                          {"condition_coefficient", strengths}});
        // The character at index 1 is the first number after the bracket. So the effect is refused
        // with [2,0,0,0] and accepted with [0,0,0,2], where only the last number is worth
        // anything.
        EXPECT_EQ(canSetState(battle, ally(0), strength, ally(0)), strengths[1] == '0');
    }
}

TEST_F(NewState, StaysUntilItEndsUnlessItIsForced) {
    EXPECT_TRUE(give(EffectType::AttackUp, {{"coefficient", "1.5"}}));
    // A stronger effect of the same kind doesn't replace one that is in force: the 1.5 stays.
    EXPECT_FALSE(give(EffectType::AttackUp, {{"coefficient", "2"}}));
    EXPECT_EQ(state(K::AttackUp).coefficient, 1.5);
    // The presence of the force key is enough, even with an empty text.
    EXPECT_TRUE(give(EffectType::AttackUp, {{"coefficient", "2"}, {"force", ""}}));
    EXPECT_EQ(state(K::AttackUp).coefficient, 2);
    // Two turns were given, so the state outlives the first countdown and ends with the second.
    countDownStates(battle, outcome);
    EXPECT_TRUE(state(K::AttackUp).isInForce());
    countDownStates(battle, outcome);
    EXPECT_FALSE(state(K::AttackUp).isActive);
}

TEST_F(NewState, ShutsItsRivalOut) {
    // With a count the effect lands in CountedDamageCut and not in DamageCut, yet it still keeps
    // the plain form from being set.
    EXPECT_TRUE(give(EffectType::DamageCut, {{"count", "2"}}));
    EXPECT_FALSE(give(EffectType::DamageCut, {}));
    EXPECT_EQ(state(K::CountedDamageCut).turn, 2);
}

TEST_F(NewState, PilesUpWithoutMixingItsLists) {
    const Arguments::Texts texts{{"id", "7"},
                                 {"coefficient", "1.2"},
                                 {"coefficient2", "1.6"},
                                 {"character_costs", "[1,20]"}};
    EXPECT_TRUE(give(EffectType::PileUpAttack, texts));
    EXPECT_EQ(state(K::AttackUp).coefficient, 1.2);
    // The second use under the same id moves from coefficient to coefficient2, so the strength
    // becomes 1.6 and not a sum or product of both.
    EXPECT_TRUE(give(EffectType::PileUpAttack, texts));
    EXPECT_EQ(state(K::AttackUp).coefficient, 1.6);
    // The list of costs is the same after two uses, neither doubled nor mixed with other numbers.
    EXPECT_EQ(state(K::AttackUp).whom.characterCosts, (std::vector{1, 20}));
}

TEST_F(NewState, IsCuredByWhomItHarms) {
    give(EffectType::Poison, {}, true);
    give(EffectType::AttackUp, {});
    give(EffectType::AttackUp, {}, true);
    hinder(battle, enemy(0), Counter::DeadlyPoison, 3, outcome);
    // This cure helps the allies: it takes the poison on them and the enemy's strength, and leaves
    // their own AttackUp.
    cure(battle, Team::Allies, Team::Allies, outcome);
    EXPECT_FALSE(state(K::Poison).isInForce());
    EXPECT_FALSE(state(K::EnemyAttackUp).isInForce());
    EXPECT_TRUE(state(K::AttackUp).isInForce());
    // What is left is good for the allies, so there is no longer a reason to cure.
    EXPECT_FALSE(canCure(battle, Team::Allies, Team::Allies));
    // Marked as versus, AttackUp outlasts the cure for the enemies as well.
    state(K::AttackUp).versus = true;
    cure(battle, Team::Enemies, Team::Enemies, outcome);
    EXPECT_TRUE(state(K::AttackUp).isInForce());
    EXPECT_EQ(turnsOf(enemy(0), Counter::DeadlyPoison), 0);
}

TEST_F(NewState, ThatIsBadForThePartyGoesWithACure) {
    give(EffectType::Hunger, {}, true);
    // This has to be asked before the slot states are laid, as they could give a reason of their
    // own.
    EXPECT_FALSE(canCure(battle, Team::Allies, Team::Allies)) << "hunger alone is no reason";
    // The guard of an enemy's slots holds, but not for these two.
    const std::pair<K, bool> slots[]{{K::SlotRateDownPower, true},
                                     {K::SlotFactorChange, true},
                                     {K::OwnSlotRateDown, false},
                                     {K::LosingSlotRateUp, false}};
    for (const auto& [kind, holds] : slots) {
        // The fields are filled in by hand so that the four states differ in nothing but their
        // kind: all are guarded by versus, laid by enemies and marked as debuffs.
        AbnormalState& rate = state(kind);
        rate.abnormalState = kind;
        rate.turn = 5;
        rate.isActive = rate.versus = true;
        rate.casterTeam = Team::Enemies;
        rate.isDebuff = true;
    }
    // Hunger goes along when a cure does take place, though it couldn't call for one.
    cure(battle, Team::Allies, Team::Allies, outcome);
    EXPECT_FALSE(state(K::Hunger).isInForce());
    for (const auto& [kind, holds] : slots) {
        EXPECT_EQ(state(kind).isInForce(), holds) << static_cast<int>(kind);
    }
}

// An ally who ends all that is good for the party leaves them rarer slots that are guarded.
TEST_F(NewState, OfRarerSlotsIsGuardedAgainstTheOwnSide) {
    // All three are laid by allies and guarded by versus. SlotRateUpPower is lost in spite of
    // that, while OwnSlotRateDown, which the allies' cure takes when enemies have laid it, holds
    // here.
    const std::pair<K, bool> slots[]{
        {K::SlotRateUpPower, false}, {K::SlotRateDownPower, true}, {K::OwnSlotRateDown, true}};
    for (const auto& [kind, holds] : slots) {
        AbnormalState& rate = putInForce(battle, kind, 5);
        rate.versus = true;
        rate.casterTeam = Team::Allies;
    }
    cure(battle, Team::Enemies, Team::Allies, outcome);
    for (const auto& [kind, holds] : slots) {
        EXPECT_EQ(state(kind).isInForce(), holds) << static_cast<int>(kind);
    }
}

TEST_F(NewState, TakesAllReadinessWithoutPotentialSkills) {
    CharacterStatus& status = ally(0).status;
    // All three kinds of readiness are set, so the test fails if even one of them outlives the
    // state.
    status.canDemonstrateLastTapSkill = status.canDemonstrateRushAttack = true;
    status.canDemonstrateSuperCooperation = true;
    // Readiness is lost as the state is set; no turn has to pass first.
    give(EffectType::NoPotentialSkills, {}, true);
    EXPECT_FALSE(status.canDemonstrateLastTapSkill || status.canDemonstrateRushAttack ||
                 status.canDemonstrateSuperCooperation);
}

TEST_F(NewState, SortsWhatAMapDoes) {
    give(EffectType::TurnDamageMap,
         {{"start_effects", R"([{"type":155,"coefficient":2,"turn":3},{"type":2,"value":9}])"}});
    // Laid again by force it takes the old one's place.
    give(EffectType::TurnDamageMap,
         {{"force", "1"},
          {"start_effects", R"([{"type":155,"coefficient":2,"turn":3},{"type":2,"value":9}])"}});
    // Two laid maps of two effects each would make four if the second were added to the first. The
    // size is asserted before front() is read, which needs a list that isn't empty.
    const std::vector<SkillEffect>& effects = battle.field.status.mapAfterAttackWaveStartEffects;
    ASSERT_EQ(effects.size(), 2);
    EXPECT_EQ(effects.front().type, 2) << "damage comes first";
}

TEST_F(NewState, EndsWithAllThatGoesWithIt) {
    give(EffectType::EnemyAttributeChange, {{"alt_trademark", "3"}});
    EXPECT_EQ(enemy(0).parameter.changedAttribute, Attribute::Speed);
    // Ending the state has to undo what it did to the enemy as well, or the changed attribute
    // would outlive it.
    endState(battle, K::EnemyAttributeChange, outcome);
    EXPECT_EQ(enemy(0).parameter.changedAttribute, Attribute::None);

    enemy(0).enemyAI.attackTurns = 5;
    AbnormalState& delay = state(K::Delay);
    // The delay is built by hand as if just set, with all of its three turns left. Its targets are
    // named by originalSlotIndex, so the enemy is found through that number.
    delay.turn = delay.turnAtSet = 3;
    delay.delayTargets = {enemy(0).originalSlotIndex};
    // Ending the delay early gives its turns back: 5 - 3 = 2 turns until the attack.
    endState(battle, K::Delay, outcome);
    EXPECT_EQ(enemy(0).enemyAI.attackTurns, 2);
}

TEST_F(NewState, HindersSingleCharactersForNoMoreThan99Turns) {
    EXPECT_TRUE(hinder(battle, enemy(0), Counter::Guts, 70, outcome));
    // 70 + 70 would be 140, but the counter stops at 99, so taking 98 away leaves 1.
    EXPECT_TRUE(hinder(battle, enemy(0), Counter::Guts, 70, outcome));
    EXPECT_EQ(turnsOf(enemy(0), Counter::Guts), 99);
    EXPECT_TRUE(relieve(battle, enemy(0), Counter::Guts, 98, outcome));
    EXPECT_EQ(turnsOf(enemy(0), Counter::Guts), 1);
    EXPECT_TRUE(relieve(battle, enemy(0), Counter::Guts, 1, outcome));
    // With the counter at 0 there is nothing to relieve, and the call says so by returning false.
    EXPECT_FALSE(relieve(battle, enemy(0), Counter::Guts, 1, outcome));
}

TEST_F(NewState, AddsResistancesUpEachWithItsOwnTurns) {
    // The same resistance of 600 is laid twice, once for one turn and once for three.
    for (const char* turns : {"1", "3"}) {
        addResistance(battle, enemy(0), effect(225, {{"turn", turns}}), K::TypeResistanceSlash, 600,
                      outcome);
    }
    const AbnormalState& resistance = state(K::TypeResistanceSlash);
    // The sum of 1200 is shown as 999, and the state lasts as long as its longest part.
    EXPECT_EQ(resistance.value, 999);
    EXPECT_EQ(resistance.turn, 3);
    countDownStates(battle, outcome);
    // The part with one turn has run out. The rest is the full 600 and not 999 - 600 = 399, so the
    // limit must not be applied to the stored parts.
    EXPECT_EQ(resistance.value, 600);
    EXPECT_EQ(resistance.turn, 2);
    // Enemies who are protected are bad for the party.
    cure(battle, Team::Allies, Team::Allies, outcome);
    EXPECT_FALSE(resistance.isInForce());
}
