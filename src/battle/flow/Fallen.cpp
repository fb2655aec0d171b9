/*
 * Takes beaten enemies out of the fight, at once or after a last act. fell books the kill and
 * calls letFall, which either sends the enemy down or puts it into DyingActs; such a one still
 * acts through QuestEnemyAI, which then calls endLastAct. What an enemy leaves behind belongs to
 * its real fall, so on both paths leaveEffects follows goDown.
 */
#include "battle/flow/Fallen.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/passives/CaptainCounts.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/rules/Kills.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"

namespace Quest {
namespace {

void goDown(const BattleRun& run, Actor& enemy, const orders::Fall& fall) {
    if (CharacterScElm* const character = run.elements->character(enemy)) {
        character->order(fall);
    } else {
        // Without a figure nobody could carry out the order, so the state is set here.
        enemy.status.actionState = ActionState::Dead;
    }
}

void leaveEffects(BattleRun& run, Actor& enemy) {
    Outcome outcome;
    useLastEffects(*run.battle, enemy, outcome);
    run.logic->show(outcome);
}

}  // namespace

void fellTheBeaten(BattleRun& run, Actor* killer, bool isBySkill) {
    run.battle->field.enemies.each([&](Actor& enemy) {
        if (enemy.isStanding() && !enemy.isAlive()) {
            fell(run, enemy, {.killer = killer, .isBySkill = isBySkill});
        }
    });
}

void fell(BattleRun& run, Actor& enemy, const orders::Fall& fall) {
    // One skill may fell him more than once.
    if (!enemy.isStanding()) {
        return;
    }
    Actor* const killer = fall.killer.get();
    Outcome outcome;
    bookKill(*run.battle, enemy, killer, fall.isBySkill ? Going::BySkill : Going::ByAttack,
             outcome);
    run.logic->show(outcome);
    if (letFall(run, enemy, fall)) {
        leaveEffects(run, enemy);
    } else {
        Outcome freed;
        beginLastAct(*run.battle, enemy, freed);
        run.logic->show(freed);
    }
}

bool letFall(const BattleRun& run, Actor& enemy, const orders::Fall& fall) {
    if (!hasDeathAct(enemy)) {
        goDown(run, enemy, fall);
        return true;
    }
    // QuestEnemyAI finds the dying by this state and lets them act under BehaviorTrigger::Death.
    enemy.status.actionState = ActionState::DyingActs;
    if (CharacterScElm* const character = run.elements->character(enemy)) {
        character->show(Motion::Tired, Motion::Wait);
    }
    playBattleSE("se_pirates_blow_off.ogg");
    if (fall.kind != orders::FallKind::Custom) {
        run.elements->shakeScreen(ScreenShake::Fall);
    }
    return false;
}

void endLastAct(BattleRun& run, Actor& enemy) {
    // This comes before the check, so it also runs for one that stands up again.
    countKill(*run.battle);
    // New health alone doesn't bring the enemy back: its last act may have put another in its
    // place.
    if (enemy.isAlive() && run.battle->field.enemies.holds(enemy)) {
        standUp(enemy);
    } else {
        goDown(run, enemy, {});
        leaveEffects(run, enemy);
    }
}

}  // namespace Quest
