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

// An effect may change the very skills that are being asked, so what is to be applied is taken out
// first.
struct Due {
    engine::Ref<Actor> captain;
    std::vector<SkillEffect> effects;
    // They only take off the enemy what the first of them lists.
    bool endsStates = false;
};

// An entry for good, great and perfect taps each.
template <class Number>
Number entryFor(const std::vector<Number>& entries, Timing timing) {
    const size_t place = timing == Timing::Good      ? 0
                         : timing == Timing::Great   ? 1
                         : timing == Timing::Perfect ? 2
                                                     : entries.size();
    return place < entries.size() ? entries[place] : Number{};
}

// It comes when the party's attacks are over.
void collectHealing(Battle& battle, const Actor& attacking, Timing timing, Outcome& outcome) {
    int64_t points = 0;
    const auto collect = [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        const double share = entryFor(effect.rates, timing);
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
    battle.field.status.tapTimingHealPoint += points;
}

// Captains may take off the enemy what protects it, or do something else to it.
void strikeBarriers(Battle& battle, Actor& attacking, Actor& enemy, Timing timing,
                    Outcome& outcome) {
    constexpr CaptainEffect kType = CaptainEffect::ShortenStateByBarrier;
    const auto fits = [&](const PassiveEffect& effect) {
        const int code = effect.tapTiming.value_or(0);
        return (code == 0 || accepts(code, timing)) &&
               (effect.badStates.empty() ||
                std::ranges::any_of(effect.badStates, [&](StateKind state) {
                    return suffersFrom(battle.field, enemy, state);
                }));
    };
    std::vector<Due> due;
    eachSkill(battle, kType, [&](const PassiveSkill& skill) {
        // The first effect in force that reaches the attacker decides whether the others do
        // anything.
        const PassiveEffect* first = nullptr;
        for (const PassiveEffect& effect : skill.effects) {
            if (effect.type != static_cast<int>(kType) ||
                !reaches(battle, skill, effect, attacking) ||
                !isActing(battle, skill, effect, kType)) {
                continue;
            }
            first = first ? first : &effect;
            if (!fits(*first)) {
                return;
            }
            // Where it brings something else than the end of states, only that comes.
            const bool endsStates = !effect.badStates.empty();
            const bool isDue = endsStates ? !first->badStates.empty() : first == &effect;
            if (!isDue || !fits(effect)) {
                continue;
            }
            due.push_back({skill.owner.get(),
                           endsStates ? std::vector{effect.source} : effect.effects, endsStates});
        }
    });
    const Meanwhile quiet(battle.memory.answered, ActionMemory::Answered::Territories);
    for (const Due& each : due) {
        if (each.endsStates ? endStatesOf(battle, attacking, each.effects.front(), enemy, outcome)
                            : applyEffects(battle, attacking, each.effects, outcome, &enemy)) {
            noteActed(&outcome, each.captain.get(), SkillKind::Captain);
        }
    }
}

// Those who answer critical attacks do so as often as their skills allow.
void answerCritical(Battle& battle, Actor& ally, Outcome& outcome) {
    std::vector<Due> due;
    eachActing(
        battle, CaptainEffect::CriticalAttack,
        [&](const PassiveSkill& skill, const PassiveEffect& effect) {
            if (skill.owner && reaches(battle, skill, effect, ally)) {
                const PassiveSkillState& own = skill.owner->leaderSkill;
                if (mayUse(skill, CaptainEffect::CriticalAttack, own.criticalAttackTriggerCount,
                           own.criticalAttackTriggerTurnCount)) {
                    due.push_back({skill.owner.get(), effect.effects});
                }
            }
        });
    const Meanwhile quiet(battle.memory.answered, ActionMemory::Answered::Territories);
    const Together together(battle);
    for (const Due& each : due) {
        if (applyQuietly(battle, ally, each.effects, outcome)) {
            ++each.captain->leaderSkill.criticalAttackTriggerCount;
            ++each.captain->leaderSkill.criticalAttackTriggerTurnCount;
            noteActed(&outcome, each.captain.get(), SkillKind::Captain);
        }
    }
}

}  // namespace

void answerTap(Battle& battle, Actor* tapped, Actor* attacking, Timing timing, Outcome& outcome) {
    if (tapped) {
        answerTappedSlot(battle, *tapped, outcome);
    }
    if (!attacking || attacking->team != Team::Allies) {
        return;
    }
    collectHealing(battle, *attacking, timing, outcome);
    Actor* const enemy =
        attacking->target ? attacking->target.get() : battle.taps.targetActor.get();
    if (enemy && enemy->isStanding()) {
        supportStrike(battle, *attacking, *enemy, timing, outcome);
        if (passesBarriers(battle, *attacking)) {
            strikeBarriers(battle, *attacking, *enemy, timing, outcome);
        }
    }
    const bool isOwnAttack =
        std::ranges::none_of(battle.taps.alliesAttacks, [attacking](const QueuedAttack& attack) {
            return attack.isOfQuest && attack.attacker.get() == attacking;
        });
    if (timing == Timing::Perfect && isOwnAttack) {
        gainPowerByTap(battle, *attacking);
        fillVersusGauges(battle, VersusEvent::PerfectHit, attacking);
    }
}

void answerAttack(Battle& battle, Actor& ally, Actor* target, Outcome& outcome) {
    // One that has come since the attack stays as it is.
    const bool isSlotUsed = !ally.status.hasChanceSlot;
    if (isSlotUsed && keepsSlot(battle, ally, outcome)) {
        const Slot slot = convertSlot(battle, ally, ally.status.previousChanceSlot, false, outcome);
        setSlot(ally, allowedSlot(battle, slot), outcome);
    }
    // Who was paralysed has struck nobody.
    if (!ally.status.hasAttacked) {
        return;
    }
    countUsedSlot(battle, ally);
    if (isSlotUsed && target && strikesWeakness(battle, ally, *target)) {
        convertAfterWeakness(battle, ally, outcome);
    }
    if (ally.status.struckCritically) {
        answerCritical(battle, ally, outcome);
    }
    if (ally.abnormalState.slotDisabledTurns <= 0) {
        gainPowerBySlot(battle, usedSlot(ally));
        fillVersusGauges(battle, VersusEvent::SlotUsed, &ally);
    }
    if (target && strikesWeakness(battle, ally, *target)) {
        countForExceed(battle, ally, ExceedCount::WeaknessAttacks);
    }
}

}  // namespace Quest
