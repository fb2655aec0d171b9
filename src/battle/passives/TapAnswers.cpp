/*
 * Turns a timed tap, a critical strike and a finished attack into what passive skills make of
 * them: healing, ended states, converted slots, captain power and counters. answerTap deals with
 * the tapped actor's slot first and then with the attack that the tap has timed; answerCritical
 * and answerAttack go by flags in the ally's status. The same Outcome is handed down through the
 * calls, while healing and the captains' use counts are kept in the actors and the battle.
 */
#include "battle/passives/TapAnswers.h"

#include <algorithm>

#include "battle/data/Meanwhile.h"
#include "battle/passives/CaptainAnswers.h"
#include "battle/passives/MemberSkills.h"
#include "battle/passives/MemberValues.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/passives/SlotSkills.h"
#include "battle/passives/SupportSkills.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/rules/TimingWorth.h"
#include "battle/special/CaptainPower.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/VersusGauge.h"

namespace Quest {
namespace {

// An entry for good, great and perfect taps each.
template <class Number>
Number entryFor(const std::vector<Number>& entries, Timing timing) {
    // Other timings get a place past the end, so they yield zero just as a list that is too short
    // does. With entries {0, 100}, Great gives 100 and Perfect gives 0.
    const size_t place = timing == Timing::Good      ? 0
                         : timing == Timing::Great   ? 1
                         : timing == Timing::Perfect ? 2
                                                     : entries.size();
    return place < entries.size() ? entries[place] : Number{};
}

// This healing comes when the party's attacks are over.
void collectHealing(Battle& battle, const Actor& attacking, Timing timing, Outcome& outcome) {
    int64_t points = 0;
    const auto collect = [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        const double share = entryFor(effect.rates, timing);
        // A negative amount counts as nothing, and a share of the owner's recovery comes on top.
        // With amounts {0, 100, 300} and no rates, a great tap brings 100 and a perfect one 300.
        const int64_t healing =
            std::max<int64_t>(0, entryFor(effect.amounts, timing)) +
            (skill.owner && share > 0
                 ? scaled(recoveryWithoutStates(battle, *skill.owner.get()), share)
                 : 0);
        if (healing > 0) {
            points += healing;
            noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
        }
    };
    eachActing(battle, CaptainEffect::TimingHealing, collect);
    eachActing(battle, CaptainEffect::TimingHealingSecond, collect);
    points += healingByTap(battle, attacking, timing, outcome);
    // Added, not assigned, so that the healing of earlier taps is kept.
    battle.field.status.tapTimingHealPoint += points;
}

// Captains may take off the enemy what protects it, or do something else to it.
void strikeBarriers(Battle& battle, Actor& attacking, Actor& enemy, Timing timing,
                    Outcome& outcome) {
    constexpr CaptainEffect kType = CaptainEffect::ShortenStateByBarrier;
    // A missing timing code counts as 0 and accepts every timing. An empty list of states asks
    // nothing of the enemy; otherwise one of those listed is enough.
    const auto fits = [&](const PassiveEffect& effect) {
        const int code = effect.tapTiming.value_or(0);
        return (code == 0 || accepts(code, timing)) &&
               (effect.badStates.empty() ||
                std::ranges::any_of(effect.badStates, [&](StateKind state) {
                    return suffersFrom(battle.field, enemy, state);
                }));
    };
    const Meanwhile quiet(battle.memory.answered, ActionMemory::Answered::Territories);
    for (const PassiveSkill& skill : skillsWith(battle, kType)) {
        // The first effect in force that reaches the attacker decides whether the others do
        // anything.
        const PassiveEffect* first = nullptr;
        for (const PassiveEffect& effect : skill.effects) {
            if (!reaches(battle, skill, effect, attacking) ||
                !isActing(battle, skill, effect, kType)) {
                continue;
            }
            const bool isFirst = !first;
            first = isFirst ? &effect : first;
            const bool isOccasion = fits(effect);
            if (isFirst && !isOccasion) {
                break;
            }
            // Where it brings something else than the end of states, only that comes.
            const bool endsStates = !effect.badStates.empty();
            // Later effects are due only if both they and the first end states. After a first one
            // that ends states, a second of that kind comes too, but one with other effects is
            // passed over. A first one with other effects stays alone.
            const bool isDue = isFirst || (endsStates && !first->badStates.empty());
            if (!isDue || !isOccasion) {
                continue;
            }
            if (endsStates ? endStatesOf(battle, attacking, effect.source, enemy, outcome)
                           : applyEffects(battle, attacking, effect.effects, outcome, &enemy)) {
                noteActed(&outcome, skill.owner.get(), SkillKind::Captain);
            }
        }
    }
}

}  // namespace

void answerTap(Battle& battle, Actor* tapped, Actor* attacking, Timing timing, Outcome& outcome) {
    // This stands before the return below, because the first tap of a turn times no attack but
    // still uses a slot.
    if (tapped) {
        answerTappedSlot(battle, *tapped, outcome);
    }
    if (!attacking || attacking->team != Team::Allies) {
        return;
    }
    collectHealing(battle, *attacking, timing, outcome);
    Actor* const enemy =
        attacking->target ? attacking->target.get() : battle.taps.targetActor.get();
    // Without a standing enemy only this part is left out. supportStrike comes first, so
    // passesBarriers and strikeBarriers work on what it has left.
    if (enemy && enemy->isStanding()) {
        supportStrike(battle, *attacking, *enemy, timing, outcome);
        if (passesBarriers(battle, *attacking)) {
            strikeBarriers(battle, *attacking, *enemy, timing, outcome);
        }
    }
    // An attack that the quest has queued for this ally brings neither power nor gauge, even when
    // timed perfectly.
    const bool isOwnAttack =
        std::ranges::none_of(battle.taps.alliesAttacks, [attacking](const QueuedAttack& attack) {
            return attack.isOfQuest && attack.attacker.get() == attacking;
        });
    if (timing == Timing::Perfect && isOwnAttack) {
        gainPowerByTap(battle, *attacking);
        fillVersusGauges(battle, VersusEvent::PerfectHit, attacking);
    }
}

// Those who answer critical attacks do so as often as their skills allow.
void answerCritical(Battle& battle, Actor& ally, Outcome& outcome) {
    constexpr CaptainEffect kType = CaptainEffect::CriticalAttack;
    if (!ally.status.struckCritically) {
        return;
    }
    const Meanwhile quiet(battle.memory.answered, ActionMemory::Answered::Territories);
    for (const PassiveSkill& skill : skillsWith(battle, kType)) {
        const engine::Ref<Actor> captain = skill.owner.get();
        if (!captain || !mayUse(skill, kType, captain->leaderSkill.criticalAttackTriggerCount,
                                captain->leaderSkill.criticalAttackTriggerTurnCount)) {
            continue;
        }
        const Together together(battle);
        for (const PassiveEffect& effect : skill.effects) {
            // Applying comes last in the condition, so nothing is applied unless both tests hold.
            // The counters rise for each effect that took hold: two in one skill add 2.
            if (isActing(battle, skill, effect, kType) && reaches(battle, skill, effect, ally) &&
                applyQuietly(battle, ally, effect.effects, outcome)) {
                ++captain->leaderSkill.criticalAttackTriggerCount;
                ++captain->leaderSkill.criticalAttackTriggerTurnCount;
                noteActed(&outcome, captain.get(), SkillKind::Captain);
            }
        }
    }
}

void answerAttack(Battle& battle, Actor& ally, Actor* target, Outcome& outcome) {
    // A slot that has come since the attack stays as it is.
    const bool isSlotUsed = !ally.status.hasChanceSlot;
    if (isSlotUsed && keepsSlot(battle, ally, outcome)) {
        const Slot slot = convertSlot(battle, ally, ally.status.previousChanceSlot, false, outcome);
        setSlot(ally, allowedSlot(battle, slot), outcome);
    }
    // Who was paralysed has struck nobody.
    if (!ally.status.hasAttacked) {
        // The kept slot was settled above, so it also comes to an ally who didn't strike.
        return;
    }
    countUsedSlot(battle, ally);
    if (isSlotUsed && target && strikesWeakness(battle, ally, *target)) {
        convertAfterWeakness(battle, ally, outcome);
    }
    if (ally.abnormalState.slotDisabledTurns <= 0) {
        gainPowerBySlot(battle, usedSlot(ally));
        fillVersusGauges(battle, VersusEvent::SlotUsed, &ally);
    }
    // Asked again without isSlotUsed: the strike counts here even if a new slot has come
    // meanwhile.
    if (target && strikesWeakness(battle, ally, *target)) {
        countForExceed(battle, ally, ExceedCount::WeaknessAttacks);
    }
}

}  // namespace Quest
