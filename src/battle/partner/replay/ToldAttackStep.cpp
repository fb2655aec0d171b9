/*
 * Plays a strike of the partner's turn through the course of an AttackStep, but with target,
 * damage and timing taken from the log instead of worked out. begin() announces the attack,
 * strikeTargets() deals out the told damage over the hits, commit() shows the tap and reports the
 * sum, and finish() shows guts and lets the fallen fall. The told target is the only one in
 * m_targets, so showTap() and finish() use its first element and need addTargets() to have run.
 */
#include "battle/partner/replay/ToldAttackStep.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/StateEffects.h"
#include "battle/effects/TapEffects.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/replay/PartnerOnField.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"

namespace Quest {

ToldAttackStep::ToldAttackStep(CharacterScElm& character, const ToldStrike& told, bool isLast)
    : AttackStep(character, {}), m_told(told), m_isLast(isLast) {}

Actor* ToldAttackStep::findTarget() {
    // The reference is weak, so the target can be gone by now; one who is gone or no longer
    // standing gives null.
    Actor* const target = m_told.target.get();
    return target && target->isStanding() ? target : nullptr;
}

void ToldAttackStep::begin() {
    character().run().events->send(StartAttack{&character().actor()});
    CharacterStatus& status = character().actor().status;
    // All its hits are seen before the next attacker cuts it short.
    status.attackRequested = false;
    status.chanceSlot = m_told.isSpecialPerfect ? Slot::Wa : Slot::Blank;
}

void ToldAttackStep::addTargets(Actor& first) {
    m_targets.push_back({&first});
}

void ToldAttackStep::strikeTargets() {
    // The division drops a remainder, which the last hit makes up for. 10 damage in 3 hits comes
    // as 3, 3 and 10 - 3 * 2 = 4, so the sum is what the log told.
    const int64_t share = m_told.damage / hitCount();
    const bool isLastHit = hits() + 1 == hitCount();
    const int64_t damage = isLastHit ? m_told.damage - share * hits() : share;
    for (Target& target : m_targets) {
        hurtCopy(*target.actor, damage);
        target.shown += damage;
        if (CharacterScElm* struck = character().run().elements->character(*target.actor)) {
            struck->order(orders::KnockBack{&character().actor()});
        }
    }
}

void ToldAttackStep::commit() {
    Actor& actor = character().actor();
    if (actor.team == Team::Allies && hits() + 1 == hitCount()) {
        showTap();
    }
    // The damage is reported as one amount when all hits are done; by then shown holds the sum of
    // the shares.
    if (hits() < hitCount()) {
        return;
    }
    for (const Target& target : m_targets) {
        character().run().events->send(CommitDamage{{.attacker = &actor,
                                                     .target = target.actor,
                                                     .amount = target.shown,
                                                     .isCommitted = actor.team == Team::Allies}});
    }
}

void ToldAttackStep::showTap() const {
    const JudgedTap tap{.timing = m_told.timing,
                        .attacker = &character().actor(),
                        .target = m_targets.front().actor,
                        .isLast = m_told.isLastTap,
                        .isOfRush = m_told.isOfRush,
                        .hasBrokenBarrier = m_told.breaksForm};
    showJudgement(character().run(), tap);
    playTapSound(tap, false);
    // In his own rush the player hears this sound with the cut-in.
    if (m_told.timing == Timing::FinishPerfect) {
        playBattleSE("se_quest_lasttap_perfect.ogg");
    }
}

int ToldAttackStep::finish() {
    if (m_told.isGuts) {
        const Actor* const struck = m_targets.front().actor.get();
        showPlight(character().run(), struck, CueKind::Endured);
        // The party throws back who has struck it.
        showPlight(character().run(), struck->team == Team::Allies ? &character().actor() : struck,
                   CueKind::Repelled);
    }
    // Whoever has no health left stays up until the last strike of a rush, so that the strikes
    // before it still find him standing.
    if (!m_isLast) {
        return 0;
    }
    fellCopies(character().run(), &character().actor());
    // The pause after a final tap goes before the one for a falling target when both apply.
    return m_told.isLastTap ? TICKS_AFTER_FINAL_TAP : isTargetFalling() ? TICKS_AFTER_FALL : 0;
}

}  // namespace Quest
