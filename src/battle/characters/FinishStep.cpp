/*
 * Closes a character's attack while the finishing animation plays. The start does the booking at
 * once: an ally's slot, attack count and answers, or the end of an enemy's charge. The tick then
 * waits for the animation, makes the character idle and announces the finished attack. Whoever
 * only joined in goes through the same motion without booking or announcing, and partners book and
 * announce nothing either.
 */
#include "battle/characters/FinishStep.h"

#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/EnemyCharge.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/StateEffects.h"
#include "battle/flow/QuestLogic.h"
#include "battle/passives/TapAnswers.h"
#include "battle/rules/Slots.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "battle/skills/Conditions.h"

namespace Quest {
namespace {

constexpr int kShortest = 16;

}  // namespace

void FinishStep::start() {
    Actor& actor = m_character.actor();
    m_character.show(Motion::Finish, Motion::Finish, false);
    if (!m_hasAttacked) {
        return;
    }
    // Who has struck out of a jump has landed.
    actor.uniqueAbnormalState.jumpTurns = 0;
    if (actor.isPartners) {
        return;
    }
    if (actor.team == Team::Allies) {
        showGuts();
        bookAttack(actor);
    } else if (actor.status.hasAttacked) {
        endEnemysCharge(actor);
    }
}

// The attack may have struck others besides its target.
void FinishStep::showGuts() {
    m_character.battle().field.enemies.each([this](Actor& enemy) {
        // Reading the flag also clears it, so the same endurance isn't shown again after the next
        // attack.
        if (std::exchange(enemy.abnormalState.gutsUsed, false)) {
            showPlight(m_character.run(), &enemy, CueKind::Endured);
            showPlight(m_character.run(), &enemy, CueKind::Repelled);
        }
    });
}

// The slot is used up even if no attack came about; the attack count then grows by 0 instead of 1.
// A slot counts as got only after a real attack, and not while slotDisabledTurns is above 0.
void FinishStep::bookAttack(Actor& actor) {
    Battle& battle = m_character.battle();
    battle.memory.strengthensLastTap = false;
    battle.progress.attacks += actor.status.hasAttacked;
    useSlot(actor);
    if (actor.status.hasAttacked && actor.abnormalState.slotDisabledTurns <= 0) {
        countGotSlot(battle, actor, usedSlot(actor));
    }
    Outcome outcome;
    answerAttack(battle, actor, actor.target.get(), outcome);
    m_character.run().logic->show(outcome);
}

// Both conditions must hold: an animation over after 10 ticks still keeps the step until the 16th,
// and a longer one keeps it until it is over.
bool FinishStep::tick() {
    if (++m_ticks < kShortest || !m_character.motions().isOver()) {
        return true;
    }
    Actor& actor = m_character.actor();
    // Who has fallen meanwhile stays so.
    if (actor.isStanding()) {
        actor.status.actionState = ActionState::Idle;
    }
    // Sent after the state is set, so listeners find a standing attacker idle already.
    if (!actor.isPartners && m_hasAttacked) {
        m_character.run().events->send(FinishAttack{&actor});
    }
    return false;
}

}  // namespace Quest
