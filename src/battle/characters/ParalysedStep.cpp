/*
 * Plays out a lost attack turn. start() aims and sets how long the character writhes; tick() calls
 * writhe() until that time is up or a requested attack cuts it short, and then does the closing
 * work of a turn: attack counted, paralysis lifted, slot released. With nobody left to aim at,
 * m_isInVain skips the writhing, the count and the slot, but the paralysis is lifted all the same.
 */
#include "battle/characters/ParalysedStep.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/SlotEffects.h"
#include "battle/effects/TimingRing.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/PartnerLog.h"
#include "battle/rules/SlotUses.h"
#include "battle/rules/Slots.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Combination.h"
#include "battle/taps/AttackQueue.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

constexpr int kTicksAfterLastHit = 6;
constexpr int kShakeEvery = 3;
constexpr int kBombFrame = 10;

}  // namespace

// The place in the queue is given up here rather than in tick(), so a step that is destroyed early
// gives it up too.
ParalysedStep::~ParalysedStep() {
    leaveQueue(m_character.battle(), m_character.actor());
}

void ParalysedStep::start() {
    Actor& actor = m_character.actor();
    BattleRun& run = m_character.run();
    actor.status.actionState = ActionState::Attacking;
    actor.motionFrame = 0;
    actor.status.lastTapPlanned = false;
    m_isInVain = !aimAnew(m_character.battle(), actor);
    if (m_isInVain) {
        return;
    }
    // If fromEnd(1) is 30, this makes 36, and the 36th call of writhe() ends it.
    m_ticksLeft = hitFramesOf(actor).fromEnd(1) + kTicksAfterLastHit;
    m_character.show(Motion::Damage, Motion::Damage, false);
    m_character.cryOut();
    const engine::Point stand = standOf(actor);
    run.elements->add<Effect>("quest_effect_enemy_ai_paralysis_chara.ssd", stand,
                              characterDepth(stand.y) + 1);
    // The blow hits himself.
    run.elements->add<TimingRing>(&actor, &actor);
}

bool ParalysedStep::tick() {
    if (!m_isInVain && writhe()) {
        return true;
    }
    Actor& actor = m_character.actor();
    if (!actor.isPartners) {
        if (!m_isInVain) {
            countAttack();
        }
        closeCombinedAttack(m_character.battle());
    }
    actor.lastStopTiming = Timing::None;
    actor.abnormalState.paralyzed = false;
    if (!m_isInVain) {
        releaseSlot(actor);
    }
    return false;
}

bool ParalysedStep::writhe() {
    Actor& actor = m_character.actor();
    const Slot slot = slotOfAttack(actor, m_attack.tap);
    // motionFrame rises by one on each call, so the equality shows the item a single time.
    if (++actor.motionFrame == kBombFrame && !actor.isPartners &&
        (slot == Slot::Bomb || slot == Slot::MegaBomb)) {
        showSlotItem(m_character.run(), actor, actor, m_attack.tap);
    }
    if (m_ticksLeft % kShakeEvery == 0) {
        m_character.motions().shake(2);
    }
    // A request before this mark doesn't end the writhing yet; it is heeded from motionFrame
    // fromEnd(3) on.
    const bool isCutShort =
        actor.status.attackRequested && actor.motionFrame >= hitFramesOf(actor).fromEnd(3);
    return --m_ticksLeft > 0 && !isCutShort;
}

void ParalysedStep::countAttack() {
    Actor& actor = m_character.actor();
    ++m_character.battle().progress.attacks;
    tellPartner(m_character.run(), actor,
                {.target = aimAnew(m_character.battle(), actor), .isParalysed = true});
}

}  // namespace Quest
