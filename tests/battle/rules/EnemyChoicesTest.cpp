/*
 * Sets up a small battle of three allies and one enemy and checks what the enemy decides to do:
 * which act it takes, whether it strikes first, whom it aims at, and when its turn to act has
 * come. Tests add behaviours to the enemy with behave() and then ask chooseAct, often through
 * choose(). What has been used up or charged stays in enemy->enemyAI between calls, so the
 * expectations within a test depend on their order. Other tests call hasBehaviour, chooseTarget,
 * beginActing or hold directly after setting the fields that those read.
 */
#include "battle/rules/EnemyChoices.h"
#include "battle/rules/EnemyTargets.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/rules/EnemyConditions.h"
#include "battle/rules/Health.h"
#include "battle/rules/Outcome.h"
#include "tests/battle/SkillEntries.h"

using namespace Quest;

namespace {

// Holds up to and including a quarter of full health. The fixture's enemy starts at 1000 of 2000,
// a share of 0.5, so this fails until a test lowers its health to 500 or less.
const SkillEffect kWhenNearlyBeaten =
    condition(0, {{"target", "1"}, {"less_than_or_equal_to_percentage", "0.25"}});

// The allies differ on purpose, so that a choice of target shows which rule made it. Their health
// is 300, 200 and 100, the first alone has gender set, and they stand in column 1 at rows 1, 2 and
// 3.
struct EnemyChoices : testing::Test {
    EnemyChoices() {
        for (int i = 0; i < 3; ++i) {
            allies.push_back(engine::Ref<Actor>::adopt(new Actor()));
            allies[i]->team = Team::Allies;
            allies[i]->parameter.health = 300 - 100 * i;
            allies[i]->parameter.gender = i == 0;
            allies[i]->transform.column = 1;
            allies[i]->transform.row = i + 1;
            battle.field.allies.set(i, allies[i]);
        }
        enemy->team = Team::Enemies;
        enemy->parameter.health = 1000;
        enemy->parameter.maxHealth = 2000;
        battle.field.enemies.set(0, enemy);
    }
    // Adds a behaviour together with its entry in behaviorCounts, which has to stay at the same
    // index. The default of -1 stands for no limit. The reference returned is to the stored
    // behaviour, so changes made through it reach the enemy; tests finish with it before they add
    // another, since growing the list may move its elements.
    EnemyBehavior& behave(BehaviorTrigger trigger, std::vector<ActKind> kinds, int count = -1) {
        EnemyBehavior behaviour;
        behaviour.trigger.type = trigger;
        behaviour.count = count;
        for (const ActKind kind : kinds) {
            EnemyAct& act = behaviour.acts.emplace_back();
            act.behaviorType = kind;
            if (kind == ActKind::Skill) {
                // A skill without effects reaches nobody and isn't chosen, so each skill gets one
                // here. Tests that want the other case clear it again.
                act.effects.push_back(effect(1, {{"value", "10"}}));
            }
        }
        enemy->enemyAI.behaviorCounts.push_back(count);
        return enemy->enemyAI.behaviors.emplace_back(behaviour);
    }
    // Each call is a real choice that uses up acts and counts, so calling it twice may give two
    // different answers.
    ActKind choose(BehaviorTrigger trigger = BehaviorTrigger::Turn) {
        return chooseAct(battle, *enemy, trigger).act.behaviorType;
    }

    Battle battle;
    Outcome outcome;
    std::vector<engine::Ref<Actor>> allies;
    engine::Ref<Actor> enemy = engine::Ref<Actor>::adopt(new Actor());
};

}  // namespace

// At half health the first behaviour is passed over, and the second gives its two acts in order,
// one for each choice. Its count of 1 is then spent, which leaves nothing. At 500 of 2000 the
// share is exactly 0.25, so the first behaviour answers at last. The death act is kept apart from
// the choices for a turn and is gone once taken.
TEST_F(EnemyChoices, FollowConditionsCountsAndTheOrderOfActs) {
    behave(BehaviorTrigger::Turn, {ActKind::RunAway}).conditions.push_back(kWhenNearlyBeaten);
    behave(BehaviorTrigger::Turn, {ActKind::Speech, ActKind::Skill}, 1);
    behave(BehaviorTrigger::Death, {ActKind::Talk}, 1);
    EXPECT_EQ(choose(), ActKind::Speech);
    EXPECT_EQ(choose(), ActKind::Skill);
    EXPECT_EQ(choose(), ActKind::None);
    enemy->parameter.health = 500;
    EXPECT_EQ(choose(), ActKind::RunAway);
    EXPECT_TRUE(hasDeathAct(*enemy));
    EXPECT_EQ(choose(BehaviorTrigger::Death), ActKind::Talk);
    EXPECT_FALSE(hasDeathAct(*enemy));
}

// Neither None nor a kind outside the enum ends the search: a single call goes past both and
// returns the speech behind them.
TEST_F(EnemyChoices, GoOnAfterAnEmptyAct) {
    behave(BehaviorTrigger::Turn, {ActKind::None});
    behave(BehaviorTrigger::Turn, {static_cast<ActKind>(-1)});
    behave(BehaviorTrigger::Turn, {ActKind::Speech});
    EXPECT_EQ(choose(), ActKind::Speech);
}

TEST_F(EnemyChoices, AnswerStatesThatAreThereOrGone) {
    // With isObliterate the question is turned round: the behaviour answers when the state is gone
    // instead of when it is there. Delay answers neither way.
    struct Case {
        StateKind state;
        bool isObliterate;
        bool isThere;
        bool answers;
    };
    for (const Case& each :
         {Case{StateKind::AttackUp, false, true, true},
          Case{StateKind::AttackUp, false, false, false},
          Case{StateKind::AttackUp, true, false, true},
          Case{StateKind::AttackUp, true, true, false}, Case{StateKind::Delay, false, true, false},
          Case{StateKind::Delay, true, false, false}}) {
        // Only the behaviours are emptied, not behaviorCounts. That does no harm here, as each
        // count added is -1 and index 0 reads the same whichever round it comes from.
        enemy->enemyAI.behaviors.clear();
        EnemyTrigger& trigger = behave(BehaviorTrigger::OnState, {ActKind::Speech}).trigger;
        trigger.abnormalStates = {static_cast<int>(each.state)};
        trigger.isObliterate = each.isObliterate;
        // The bool becomes a turn count of 1 or 0, and 0 means that the state isn't there.
        battle.field.status.state(each.state).turn = each.isThere;
        EXPECT_EQ(hasBehaviour(battle, *enemy, BehaviorTrigger::OnState), each.answers)
            << static_cast<int>(each.state) << each.isObliterate << each.isThere;
    }
}

// Asking for a Turn act also brings up a first strike. One strike settles the matter: the second
// behaviour still has its count of 1, yet strikesFirst is false afterwards.
TEST_F(EnemyChoices, StrikeFirstOnlyOnce) {
    behave(BehaviorTrigger::Preemptive, {ActKind::Skill}, 1);
    behave(BehaviorTrigger::Preemptive, {ActKind::Skill}, 1);
    EXPECT_TRUE(strikesFirst(*enemy));
    EXPECT_EQ(choose(), ActKind::Skill);
    EXPECT_FALSE(strikesFirst(*enemy));
}

// Even a first strike that comes to nothing is announced with its message and is over after one
// choice. The cases are a skill that reaches nobody, an empty act, an empty act before a speech,
// and no acts at all.
TEST_F(EnemyChoices, SayThatTheyStrikeFirstWhateverComesOfIt) {
    const std::vector<std::vector<ActKind>> cases{
        {ActKind::Skill}, {ActKind::None}, {ActKind::None, ActKind::Speech}, {}};
    for (const auto& acts : cases) {
        EnemyBehavior& behaviour = behave(BehaviorTrigger::Preemptive, acts, 1);
        behaviour.trigger.message = "Here we come!";
        for (EnemyAct& act : behaviour.acts) {
            act.effects.clear();
        }
        const EnemyChoice choice = chooseAct(battle, *enemy, BehaviorTrigger::Turn);
        EXPECT_EQ(choice.act.behaviorType, ActKind::None);
        EXPECT_EQ(choice.announces, Announces::FirstStrike);
        EXPECT_EQ(choice.announcement, "Here we come!");
        EXPECT_FALSE(strikesFirst(*enemy)) << acts.size();
    }
}

// Each has a word before its skill. The first one's condition doesn't hold.
TEST_F(EnemyChoices, StrikeFirstInAnotherWayWhereOneIsNotTheirs) {
    EnemyBehavior& other =
        behave(BehaviorTrigger::Preemptive, {ActKind::Speech, ActKind::Skill}, 1);
    // At half health this condition fails, so the speech and the skill must come from the second
    // behaviour. actFinish is set here alone, so endsTurn staying false shows that the behaviour
    // passed over has no say in the turn.
    other.conditions = {kWhenNearlyBeaten};
    other.actFinish = true;
    behave(BehaviorTrigger::Preemptive, {ActKind::Speech, ActKind::Skill}, 1);
    EXPECT_EQ(choose(), ActKind::Speech);
    const EnemyChoice skill = chooseAct(battle, *enemy, BehaviorTrigger::Turn);
    EXPECT_EQ(skill.act.behaviorType, ActKind::Skill);
    EXPECT_FALSE(skill.endsTurn);
    EXPECT_FALSE(strikesFirst(*enemy));
}

TEST_F(EnemyChoices, LoseTheirAttackOnlyByTheLastActOfAFirstStrike) {
    for (const bool isLast : {false, true}) {
        EnemyBehavior& behaviour =
            behave(BehaviorTrigger::Preemptive, std::vector(isLast ? 1 : 2, ActKind::Speech), 1);
        behaviour.conditions = {kWhenNearlyBeaten};
        behaviour.actFinish = true;
        EXPECT_EQ(chooseAct(battle, *enemy, BehaviorTrigger::Turn).endsTurn, isLast);
        EXPECT_FALSE(strikesFirst(*enemy)) << "it isn't announced for ever";
    }
}

TEST_F(EnemyChoices, SayOnceThatTheyStrikeFirst) {
    // The enemy begins at a share of 0.5, so the condition holds for the first speech. With 1
    // health left it no longer does, and the second choice must not pass for the first act again.
    behave(BehaviorTrigger::Preemptive, {ActKind::Speech, ActKind::Speech}, 1).conditions = {
        condition(0, {{"target", "1"}, {"greater_than_or_equal_to_percentage", "0.25"}})};
    EXPECT_TRUE(chooseAct(battle, *enemy, BehaviorTrigger::Turn).isFirstAct);
    enemy->parameter.health = 1;
    EXPECT_FALSE(chooseAct(battle, *enemy, BehaviorTrigger::Turn).isFirstAct);
}

// Without health the share is 0 and the unlimited talk answers, which must leave the speech's
// count of 1 alone. At full health the talk's condition fails and the speech is still there to
// take.
TEST_F(EnemyChoices, KeepALastActBesideOneWithoutLimit) {
    behave(BehaviorTrigger::Death, {ActKind::Talk}).conditions = {kWhenNearlyBeaten};
    behave(BehaviorTrigger::Death, {ActKind::Speech}, 1);
    enemy->parameter.health = 0;
    EXPECT_EQ(choose(BehaviorTrigger::Death), ActKind::Talk);
    enemy->parameter.health = 2000;
    EXPECT_EQ(choose(BehaviorTrigger::Death), ActKind::Speech);
}

TEST_F(EnemyChoices, KeepASkillWhileNobodyIsThere) {
    behave(BehaviorTrigger::Turn, {ActKind::Skill}, 1);
    // An ally who has jumped or been blown away can't be reached. With all three gone the choice
    // is None, but the count of 1 isn't spent, so the skill comes as soon as the first ally is
    // back.
    allies[0]->uniqueAbnormalState.jumpTurns = 1;
    allies[1]->abnormalState.blownTurns = allies[2]->abnormalState.blownTurns = 1;
    EXPECT_EQ(choose(), ActKind::None);
    allies[0]->uniqueAbnormalState.jumpTurns = 0;
    EXPECT_EQ(choose(), ActKind::Skill);
}

// A skill that can't reach anyone gives None without using up the behaviour, so hasBehaviour still
// finds it.
TEST_F(EnemyChoices, KeepABehaviourWhoseSkillReachesNobody) {
    behave(BehaviorTrigger::Turn, {ActKind::Skill}, 1).acts[0].effects.clear();
    EXPECT_EQ(choose(), ActKind::None);
    EXPECT_TRUE(hasBehaviour(battle, *enemy, BehaviorTrigger::Turn));
}

// Twice isn't returned as an act of its own. It marks the choice as coming before a second attack,
// and the search goes on to the speech in the same call.
TEST_F(EnemyChoices, AttackTwiceAndActInBetween) {
    behave(BehaviorTrigger::Turn, {ActKind::Twice});
    behave(BehaviorTrigger::Turn, {ActKind::Speech});
    const EnemyChoice choice = chooseAct(battle, *enemy, BehaviorTrigger::Turn);
    EXPECT_TRUE(choice.isForSecondAttack);
    EXPECT_EQ(choice.act.behaviorType, ActKind::Speech);
    EXPECT_EQ(choice.announces, Announces::SecondAttack);
}

TEST_F(EnemyChoices, ChargeForTheNextAttack) {
    behave(BehaviorTrigger::Turn, {ActKind::Charge}, 4).acts[0].coefficient = 3;
    EXPECT_EQ(choose(), ActKind::Charge);
    EXPECT_TRUE(enemy->enemyAI.isCharging);
    EXPECT_EQ(enemy->enemyAI.chargeCoefficient, 3);
    // An enemy that is already charging doesn't charge again. The count has still gone from 4 to 2
    // after these two choices, although the second gave None.
    EXPECT_EQ(choose(), ActKind::None);
    EXPECT_EQ(enemy->enemyAI.behaviorCounts.front(), 2);
}

// A lone act with actFinish whose condition fails would end the turn, as tested above. Here the
// enemy attacks twice, and the missed first strike must leave both attacks standing.
TEST_F(EnemyChoices, LetOutWhatTheyHaveChargedInTheFirstOfTwoAttacks) {
    behave(BehaviorTrigger::Turn, {ActKind::Twice});
    EnemyBehavior& missed = behave(BehaviorTrigger::Preemptive, {ActKind::Speech}, 1);
    missed.conditions = {kWhenNearlyBeaten};
    missed.actFinish = true;
    behave(BehaviorTrigger::Turn, {ActKind::Charge});
    enemy->enemyAI.isCharging = true;
    const EnemyChoice choice = chooseAct(battle, *enemy, BehaviorTrigger::Turn);
    EXPECT_TRUE(choice.isForSecondAttack);
    EXPECT_FALSE(choice.endsTurn) << "a first strike that fails doesn't take the attacks away";
}

TEST_F(EnemyChoices, ChargeOnceToStrikeFirst) {
    behave(BehaviorTrigger::Preemptive, {ActKind::Charge}, 1);
    EXPECT_EQ(choose(), ActKind::Charge);
    // It goes into the attack of the same turn.
    enemy->enemyAI.isCharging = false;
    // With isCharging cleared, the charge isn't held back by an earlier one. None therefore shows
    // that the first strike itself is spent.
    EXPECT_EQ(choose(), ActKind::None);
}

// Charging uses nothing up: only the last act of a behaviour does.
TEST_F(EnemyChoices, ChargeAndSpeakEachTime) {
    behave(BehaviorTrigger::Turn, {ActKind::Charge, ActKind::Speech}, 1);
    // The second round has to give the same two acts in the same order, although the behaviour was
    // added with a count of 1.
    for (int turn = 0; turn < 2; ++turn) {
        EXPECT_EQ(choose(), ActKind::Charge) << turn;
        EXPECT_EQ(choose(), ActKind::Speech) << turn;
        // What it has charged goes into the attack of the same turn.
        enemy->enemyAI.isCharging = false;
        enemy->enemyAI.turnUseCounts.clear();
    }
}

// Without exceedTypes any skill used will do. With [1,2] both must have been used, so {1} fails.
// With is_evalute_or one is enough, but only the last one used is looked at: {3, 2} ends in 2 and
// answers, {2, 3} ends in 3 and doesn't.
TEST_F(EnemyChoices, AnswerTheExceedSkillsThatTheyName) {
    const struct {
        Arguments::Texts texts;
        std::vector<int> used;
        bool answers;
    } cases[]{
        {{}, {4}, true},
        {{{"exceedTypes", "[1,2]"}}, {1}, false},
        {{{"exceedTypes", "[1,2]"}}, {1, 2}, true},
        {{{"exceedTypes", "[1,2]"}, {"is_evalute_or", "1"}}, {3, 2}, true},
        {{{"exceedTypes", "[1,2]"}, {"is_evalute_or", "1"}}, {2, 3}, false},
    };
    for (const auto& each : cases) {
        enemy->enemyAI.behaviors.clear();
        behave(BehaviorTrigger::OnExceed, {ActKind::Speech}).conditions = {
            condition(0, each.texts)};
        battle.field.status.triggeredExceedTypes = each.used;
        battle.field.status.lastTriggeredExceedType = each.used.back();
        EXPECT_EQ(hasBehaviour(battle, *enemy, BehaviorTrigger::OnExceed), each.answers)
            << each.used.size() << each.used.back();
    }
}

TEST_F(EnemyChoices, CountThemselvesAsTheyDie) {
    behave(BehaviorTrigger::Death, {ActKind::Talk})
        .conditions.push_back(condition(0, {{"target", "6"}, {"equal_to_direct", "1"}}));
    // The condition asks for a count of exactly 1, and this enemy is the only one on the field. It
    // must count itself although it has no health left and is already in its dying acts.
    enemy->status.actionState = ActionState::DyingActs;
    enemy->parameter.health = 0;
    EXPECT_EQ(choose(BehaviorTrigger::Death), ActKind::Talk);
}

TEST_F(EnemyChoices, AimAnAnswerAtWhoStruck) {
    EnemyBehavior& behaviour = behave(BehaviorTrigger::OnSkill, {ActKind::Skill});
    behaviour.trigger.triggerSkillTypes = {1};
    behaviour.conditions.push_back(condition(0, {{"target", "11"}, {"attacked_from_ally", "1"}}));
    behaviour.acts[0].effects[0].args.set("revenge_type", "5");
    // The blow came from the ally at index 1, who stands in column 1, row 2. The positions are
    // pairs of column and row, so {1, 2, 1, 1, 1, 3} puts that ally first and the other two
    // behind.
    enemy->enemyAI.breakingSourceIndex = 1;
    EXPECT_EQ(choose(BehaviorTrigger::OnSkill), ActKind::None);
    // Until the blow is known to have carried an effect listed in triggerSkillTypes, there is
    // nothing to answer and the choice is None.
    battle.memory.answeredEffects = {effect(1)};
    const EnemyChoice choice = chooseAct(battle, *enemy, BehaviorTrigger::OnSkill);
    ASSERT_EQ(choice.act.effects.size(), 1u);
    EXPECT_EQ(choice.act.effects[0].args.integers("positions"), (std::vector{1, 2, 1, 1, 1, 3}));
}

// Routine 1 takes the least health and 2 the most. Routines 6 and 5 first narrow the choice by
// gender, and the next one picks among those left: {5, 2} leaves the allies with 200 and 100
// health and takes the one with 200.
TEST_F(EnemyChoices, TargetWhomTheirRoutinesName) {
    struct Case {
        std::vector<int> routines;
        int expected;
    };
    for (const Case& given : {Case{{1}, 2}, Case{{2}, 0}, Case{{6, 1}, 0}, Case{{5, 2}, 1}}) {
        enemy->enemyAI.routines = given.routines;
        EXPECT_EQ(chooseTarget(battle, *enemy), allies[given.expected].get())
            << given.routines.front();
    }
    // Who hides is left alone while others are there.
    enemy->enemyAI.routines = {1};
    allies[2]->uniqueParameter.stealthTurns = 1;
    EXPECT_EQ(chooseTarget(battle, *enemy), allies[1].get());
    // Once all of them hide, hiding no longer protects anyone and the least health decides again.
    // Allies who are blown away can't be aimed at even then, so the result is null.
    allies[0]->uniqueParameter.stealthTurns = allies[1]->uniqueParameter.stealthTurns = 1;
    EXPECT_EQ(chooseTarget(battle, *enemy), allies[2].get());
    for (const auto& ally : allies) {
        ally->abnormalState.blownTurns = 1;
    }
    EXPECT_EQ(chooseTarget(battle, *enemy), nullptr);
}

// The first call takes attackTurns from 2 to 1. The second comes while amoramTurns is set and
// leaves it at 1, so a turn lost that way doesn't bring the attack nearer.
TEST_F(EnemyChoices, CountDownUnlessCharmedOrParalysed) {
    enemy->enemyAI.attackTurns = 2;
    EXPECT_FALSE(beginActing(battle, *enemy, outcome));
    enemy->abnormalState.amoramTurns = 1;
    EXPECT_FALSE(beginActing(battle, *enemy, outcome));
    EXPECT_EQ(enemy->enemyAI.attackTurns, 1);
    // A blow ends it, however little it does.
    hurt(battle, {.target = enemy});
    enemy->abnormalState.enemyParalyzeTurns = 1;
    enemy->abnormalState.enemyParalyzeChance = 1;
    EXPECT_FALSE(beginActing(battle, *enemy, outcome));
    enemy->abnormalState.enemyParalyzeTurns = 0;
    EXPECT_TRUE(beginActing(battle, *enemy, outcome));
}

// A step counts from the bound: from 3 in steps of 2, turn 5 fits and turn 4 doesn't. With an
// upper bound of 10, turn 10 fits and 11 is past it. A condition that names no bound doesn't hold.
TEST_F(EnemyChoices, CompareByBoundsStepsAndShares) {
    struct Case {
        Arguments::Texts texts;
        int turns;
        bool expected;
    };
    for (const Case& given : {
             Case{{{"greater_than_or_equal_to_direct", "3"}, {"step", "2"}}, 5, true},
             Case{{{"greater_than_or_equal_to_direct", "3"}, {"step", "2"}}, 4, false},
             Case{{{"less_than_or_equal_to_direct", "10"}, {"step", "5"}}, 10, true},
             Case{{{"less_than_or_equal_to_direct", "10"}, {"step", "5"}}, 11, false},
             Case{{{"equal_to_direct", "4"}}, 4, true},
             Case{{}, 4, false},
         }) {
        battle.progress.waveTurns = given.turns;
        Arguments::Texts texts = given.texts;
        // Target 4 makes the condition read waveTurns, which is why the turns of each case are put
        // there.
        texts["target"] = "4";
        EnemyBehavior behaviour;
        behaviour.conditions = {condition(0, texts)};
        bool answers = false;
        EXPECT_EQ(hold(battle, *enemy, behaviour, answers), given.expected) << given.turns;
    }
}
