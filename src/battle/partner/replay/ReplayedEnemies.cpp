/*
 * Plays what the enemies do apart from their attacks, and lets turns and states run down on the
 * partner's side. An entry names an enemy, a behaviour and an act by number; actOf looks them up
 * in that enemy's own data, from which texts, voices and positions are then taken. Turn counters
 * are written straight to the copies. countDownStates puts battle.partner in the place of
 * battle.field while the ordinary rules run, then restores everything else that it has set aside.
 */
#include "battle/partner/replay/ReplayedEnemies.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/EnemyMarks.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/LogEntry.h"
#include "battle/presentations/SpeechBalloon.h"
#include "battle/presentations/TalkPanel.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleRun.h"
#include "sound/SoundManager.h"
#include "text/quest.h"

namespace Quest {
namespace {

constexpr int kMostEnemyTurns = 99;

const EnemyBehavior* behaviourOf(const Actor& enemy, const LogEntry& entry) {
    // A negative number becomes a huge one through the cast, so the single comparison below turns
    // away both -1 and an index past the end.
    const auto index = static_cast<size_t>(entry.behavior);
    return index < enemy.enemyAI.behaviors.size() ? &enemy.enemyAI.behaviors[index] : nullptr;
}

Actor* enemyOf(BattleRun& run, const LogEntry& entry) {
    return run.battle->partner.enemies.at(entry.actor);
}

std::string announcementOf(const EnemyBehavior& behaviour, const EnemyAct& act) {
    using namespace rzresource::quest;
    const EnemyTrigger& trigger = behaviour.trigger;
    // The order decides: the trigger's own message wins, then a preemptive attack, then a charge.
    // announceAsTold lets only those and Twice through, so the last text is left for Twice.
    return !trigger.message.empty()                      ? trigger.message
           : trigger.type == BehaviorTrigger::Preemptive ? PREEMPTIVE_ATTACK.get()
           : act.behaviorType == ActKind::Charge         ? CHARGE.get()
                                                         : ATTACK_TWICE.get();
}

}  // namespace

const EnemyAct* actOf(const Actor& enemy, const LogEntry& entry) {
    const EnemyBehavior* const behaviour = behaviourOf(enemy, entry);
    const auto index = static_cast<size_t>(entry.act);
    if (!behaviour || index >= behaviour->acts.size()) {
        return nullptr;
    }
    const EnemyAct* const act = &behaviour->acts[index];
    const std::vector<EnemyAct>& others = enemy.enemyAI.acts;
    // A Redirect stands for another act of the enemy, and randomValue tells which was drawn: 7
    // leads to the act whose actId is 7. If none has that id, the Redirect itself is returned.
    const auto drawn = act->behaviorType == ActKind::Redirect
                           ? std::ranges::find(others, entry.randomValue, &EnemyAct::actId)
                           : others.end();
    return drawn == others.end() ? act : &*drawn;
}

void announceAsTold(BattleRun& run, const LogEntry& entry) {
    Actor* const enemy = enemyOf(run, entry);
    const EnemyAct* const act = enemy ? actOf(*enemy, entry) : nullptr;
    if (!act) {
        return;
    }
    // Can be dereferenced without a test, because actOf returns an act only where the behaviour
    // was found.
    const EnemyBehavior& behaviour = *behaviourOf(*enemy, entry);
    if (behaviour.trigger.type == BehaviorTrigger::Preemptive ||
        act->behaviorType == ActKind::Twice || act->behaviorType == ActKind::Charge) {
        markActingEnemy(run, *enemy, false);
        announceEnemyAct(run, announcementOf(behaviour, *act));
        SoundManager::playVOICE(behaviour.trigger.voice);
    }
}

void speakAsTold(BattleRun& run, const LogEntry& entry) {
    Actor* const enemy = enemyOf(run, entry);
    const EnemyAct* const act = enemy ? actOf(*enemy, entry) : nullptr;
    // Speech without a text is heard but gets no balloon, and a Talk without a targetTag is
    // skipped.
    if (act && act->behaviorType == ActKind::Speech && act->message.empty()) {
        SoundManager::playVOICE(act->voice);
    } else if (act && act->behaviorType == ActKind::Speech) {
        const engine::Point place(static_cast<float>(act->posX), static_cast<float>(act->posY));
        run.elements->add<SpeechBalloon>(*enemy, act->message, place, act->wait)->speak(act->voice);
    } else if (act && act->behaviorType == ActKind::Talk && act->targetTag != 0) {
        // Works on a copy, so that the enemy's own act keeps its setting.
        EnemyAct talk = *act;
        // Who only looks on needn't tap.
        talk.isOnlyTap = false;
        run.elements->add<TalkPanel>(talk);
    }
}

void runAwayAsTold(BattleRun& run, const LogEntry& entry) {
    Actor* const enemy = enemyOf(run, entry);
    const EnemyAct* const act = enemy ? actOf(*enemy, entry) : nullptr;
    // An act implies an enemy, so testing the act is enough before the enemy is dereferenced.
    CharacterScElm* const character = act ? run.elements->character(*enemy) : nullptr;
    if (character) {
        character->order(orders::RunAway{act->posX, act->posY, act->frameNum});
    }
}

void countEnemyTurns(BattleRun& run, const LogEntry& entry) {
    for (const int place : entry.attackers) {
        if (Actor* const enemy = run.battle->partner.enemies.at(place)) {
            // The comparison is subtracted as 1 or 0: 3 becomes 2 and 1 becomes 0, while 0 and -1
            // stay as they are.
            enemy->enemyAI.attackTurns -= enemy->enemyAI.attackTurns > 0;
        }
    }
}

void setEnemyTurns(BattleRun& run, const LogEntry& entry) {
    for (const auto& [place, turns] : entry.currentCounts) {
        if (Actor* const enemy = run.battle->partner.enemies.at(place)) {
            // Told counts are kept between -1 and 99: 150 becomes 99 and -5 becomes -1.
            enemy->enemyAI.attackTurns = std::clamp(turns, -1, kMostEnemyTurns);
        }
    }
}

void countDownStates(BattleRun& run, const LogEntry& entry) {
    Battle& battle = *run.battle;
    // Marks, memory and evaluators are set aside because the rules work on the whole Battle, and
    // what they change there would otherwise reach our own turn.
    const TurnMarks ours = battle.marks;
    battle.marks.turnActionTaken = entry.isTurnContinued;
    battle.marks.firstAttackRequested = false;
    // The rules run on the partner's side in place of ours, without the answers of our captains.
    const ActionMemory memory = battle.memory;
    Evaluators own = std::exchange(battle.evaluators, {});
    // Must be undone by the same swap below. A return between the two would leave the sides
    // exchanged.
    std::swap(battle.field, battle.partner);
    Outcome unseen;
    // When the wave changes, its states count down first, and the states of the turn pass after
    // that in either case.
    if (entry.isWaveChange) {
        countDownWaveStates(battle, unseen);
    }
    passStates(battle, unseen);
    // The states that ran down go back to battle.partner with this swap, while the outcome is
    // dropped and the rest returns to what was saved.
    std::swap(battle.field, battle.partner);
    battle.evaluators = std::move(own);
    battle.memory = memory;
    battle.marks = ours;
}

}  // namespace Quest
