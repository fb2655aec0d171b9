/*
 * Ties the number of a kind of effect to a row with two functions: one tells whether the effect
 * would do something to its targets, the other does it. A row also names the abilities that resist
 * the effect and the avoidance that lets it pass. The lookup table is built at compile time from
 * single rows and two shared ones, and kindRow() reads from it. The remaining functions sort kinds
 * into harm and healing, judge whether one more use would help a fighter, and draw a number from a
 * span.
 */
#include "arenafight/rules/Kinds.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <iterator>

#include "arenafight/data/SkillKinds.h"
#include "arenafight/rules/HarmKinds.h"
#include "arenafight/rules/RaiseKinds.h"
#include "arenafight/rules/StateKinds.h"
#include "arenafight/rules/Unknown.h"

namespace arenafight {
namespace {

namespace K = SkillKinds;

// The table ends at this kind, so it has to stay the highest number in use. A row with a higher
// kind would be written past the array, which stops the compile-time build.
constexpr int kMostKinds = K::FixedDividedHarm + 1;

// Targets who have left the field or have fallen are passed over before the test sees them. An
// empty list gives false.
template <class Test>
bool anyLive(const FightState& fight, const FighterList& targets, Test&& test) {
    return std::ranges::any_of(targets, [&](FighterId id) {
        return fight.isOnField(id) && !fight[id].hasFallen() && test(fight[id]);
    });
}

// Needs at least one live target, whatever his condition.
bool anybody(const FightState& fight, const Fighter&, const Effect&, const FighterList& targets) {
    return anyLive(fight, targets, [](const Fighter&) { return true; });
}

// Unlike anybody(), this is true even when no target is left.
bool always(const FightState&, const Fighter&, const Effect&, const FighterList&) {
    return true;
}

// Looks only at the user, who pays with his own health: with 1 point left he has nothing to give.
bool hasHealthToGive(const FightState&, const Fighter& user, const Effect&, const FighterList&) {
    return user.health > 1;
}

bool wounded(const FightState& fight, const Fighter&, const Effect&, const FighterList& targets) {
    return anyLive(fight, targets,
                   [](const Fighter& each) { return each.health < each.greatestHealth; });
}

// A full gauge normally rules a target out. The user himself still counts with a full gauge if the
// effect is meant for himself.
bool chargeable(const FightState& fight, const Fighter& user, const Effect& effect,
                const FighterList& targets) {
    return anyLive(fight, targets, [&](const Fighter& each) {
        return each.activeSkill() &&
               (!each.isGaugeFull() || (effect.whom.isSelf && each.id == user.id));
    });
}

// Somebody without an active skill doesn't count, whatever his gauge holds.
bool charged(const FightState& fight, const Fighter&, const Effect&, const FighterList& targets) {
    return anyLive(fight, targets,
                   [](const Fighter& each) { return each.activeSkill() && each.gauge > 0; });
}

bool poisonable(const FightState& fight, const Fighter&, const Effect&,
                const FighterList& targets) {
    return anyLive(fight, targets, [](const Fighter& each) { return canBePoisoned(each); });
}

bool notOut(const FightState& fight, const Fighter&, const Effect&, const FighterList& targets) {
    return anyLive(fight, targets, [](const Fighter& each) { return !each.isOut(); });
}

// The effect's own kind is handed on, so this one test serves each row that shortens a state.
bool hasItsState(const FightState& fight, const Fighter&, const Effect& effect,
                 const FighterList& targets) {
    return anyLive(fight, targets,
                   [&effect](const Fighter& each) { return hasStateToShorten(each, effect.kind); });
}

// Passes the whole effect, because the raises it may cancel are listed in it and not given by its
// kind alone.
bool hasItsRaise(const FightState& fight, const Fighter&, const Effect& effect,
                 const FighterList& targets) {
    return anyLive(fight, targets,
                   [&](const Fighter& each) { return hasRaiseToCancel(fight, each, effect); });
}

// Kinds 22 to 53 that bring a state can be resisted; each has a chance to be avoided by.
constexpr KindRow kRows[] = {
    {K::Harm, always, harmTargets},
    {K::FixedHarm, always, harmTargets, 0, K::AvoidFixedHarm},
    {K::HarmByHealth, always, harmTargets, 0, K::AvoidHarmByHealth},
    {K::DrawnHarm, always, harmTargets},
    {K::PaidHarm, hasHealthToGive, harmTargets},
    {K::Healing, wounded, healTargets},
    {K::FixedHealing, wounded, healTargets},
    {K::HealingByHealth, wounded, healTargets},
    {K::DrawnHealing, wounded, healTargets},
    {K::FillGauge, chargeable, fillGauges},
    {K::Bind, anybody, giveState, 1, K::AvoidBind},
    {K::BindSkill, anybody, giveState, 2, K::AvoidSkillBind},
    {K::Paralyse, anybody, giveState, 4, K::AvoidParalysis},
    {K::Taunt, anybody, giveState},
    {K::EndParalysis, hasItsState, shortenState},
    {K::EndBind, hasItsState, shortenState},
    {K::EndSkillBind, hasItsState, shortenState},
    {K::EndTaunt, hasItsState, shortenState},
    {K::Poison, poisonable, giveState, 8, K::AvoidPoison},
    {K::EndPoison, hasItsState, shortenState},
    {K::DrainGauge, charged, drainGauges, 0, K::AvoidDrainGauge},
    {K::ActFirst, anybody, putFirst},
    {K::PiercingHarm, always, harmTargets, 0, K::AvoidPiercingHarm},
    {K::HalveValues, anybody, giveState, 11, K::AvoidHalving},
    {K::Stance, anybody, giveStance},
    {K::HealingOverTime, anybody, healOverTime},
    {K::FixedHealingOverTime, anybody, healOverTime},
    {K::HealingOverTimeByHealth, anybody, healOverTime},
    {K::DrawnHealingOverTime, anybody, healOverTime},
    {K::CancelGains, hasItsRaise, cancelRaises},
    {K::CancelLosses, hasItsRaise, cancelRaises},
    {K::Confuse, anybody, giveState, 20, K::AvoidConfusion},
    {K::EndHalving, hasItsState, shortenState},
    {K::Shield, anybody, giveShield},
    {K::ThrowOut, notOut, giveState, 14, K::AvoidThrowOut},
    {K::BindHealing, anybody, giveState, 15, K::AvoidHealingBind},
    {K::EndHealingBind, hasItsState, shortenState},
    {K::EndConfusion, hasItsState, shortenState},
    {K::DividedHarm, always, harmTargets},
    {K::FixedDividedHarm, always, harmTargets, 0, K::AvoidFixedHarm},
};

// Each of these rows stands for many kinds, which do the same with another value.
constexpr KindRow kRaise{K::FirstRaise, anybody, raiseTargets, 0, K::AvoidLosses};
// No resistance or avoidance is named here, so both stay 0.
constexpr KindRow kAvoidance{K::FirstAvoidance, anybody, giveAvoidance};

// The shared rows go in first and the single rows after them, so a single row would win if its
// kind lay within one of the ranges. Kinds that no row covers stay null.
constexpr std::array<const KindRow*, kMostKinds> byKind() {
    std::array<const KindRow*, kMostKinds> rows{};
    for (size_t kind = K::FirstRaise; kind <= K::LastRaise; ++kind) {
        rows[kind] = &kRaise;
    }
    for (size_t kind = K::FirstAvoidance; kind <= K::LastAvoidance; ++kind) {
        rows[kind] = &kAvoidance;
    }
    for (const KindRow& row : kRows) {
        rows[static_cast<size_t>(row.kind)] = &row;
    }
    return rows;
}

}  // namespace

// The range is checked before the table is read, so a negative or too large kind gives null just
// like a gap in the table. Each such lookup is also noted as unknown, and callers have to expect
// null.
const KindRow* kindRow(int kind) {
    static constexpr std::array<const KindRow*, kMostKinds> kByKind = byKind();
    const KindRow* const row =
        kind >= 0 && kind < kMostKinds ? kByKind[static_cast<size_t>(kind)] : nullptr;
    if (!row) {
        noteUnknown("kind of skill", kind);
    }
    return row;
}

// The first test relies on the kinds from Harm to PaidHarm being numbered without a gap for
// anything else. A new kind of harm outside that range has to be added by name.
bool isHarm(int kind) {
    return (kind >= K::Harm && kind <= K::PaidHarm) || kind == K::PiercingHarm ||
           kind == K::DividedHarm || kind == K::FixedDividedHarm;
}

bool isInstantHealing(int kind) {
    return kind >= K::Healing && kind <= K::DrawnHealing;
}

// Covers healing at once and healing over time; both are tested as ranges of numbers, so the order
// of the kinds matters.
bool isHealing(int kind) {
    return isInstantHealing(kind) ||
           (kind >= K::HealingOverTime && kind <= K::DrawnHealingOverTime);
}

// The kinds compared here are those of RunningKinds, not of SkillKinds. Whatever is neither
// filling nor draining a gauge is judged as healing: it helps if health is missing.
bool helpsOnce(const Fighter& fighter, int kind) {
    if (kind == RunningKinds::FillGauge) {
        return fighter.activeSkill() && !fighter.isGaugeFull();
    }
    if (kind == RunningKinds::DrainGauge) {
        return fighter.activeSkill() && fighter.gauge > 0;
    }
    return fighter.health < fighter.greatestHealth;
}

// A span that isn't empty needs two numbers. For {10, 20} a draw of 25 gives 10 + 25 % 10 = 15
// without the last number, and 10 + 25 % 11 = 13 with it, so only then can 20 come up.
int drawFrom(FightRandom& random, const std::vector<int>& span, bool withLast) {
    if (span.empty()) {
        return 0;
    }
    // Taken in 64 bits, because the distance between two int values may not fit into an int.
    const int64_t width = static_cast<int64_t>(span[1]) - span[0];
    // Equal or reversed numbers give the first one and use up no draw.
    return width <= 0 ? span[0]
                      : static_cast<int>(span[0] + random.draw() % (width + (withLast ? 1 : 0)));
}

}  // namespace arenafight
