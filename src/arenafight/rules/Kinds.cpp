#include "arenafight/rules/Kinds.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <iterator>

#include "arenafight/rules/HarmKinds.h"
#include "arenafight/rules/RaiseKinds.h"
#include "arenafight/rules/StateKinds.h"
#include "arenafight/rules/Unknown.h"

namespace arenafight {
namespace {

constexpr int kMostKinds = 71;

template <class Test>
bool anyLive(const FightState& fight, const FighterList& targets, Test&& test) {
    return std::ranges::any_of(targets, [&](FighterId id) {
        return fight.isOnField(id) && !fight[id].hasFallen() && test(fight[id]);
    });
}

bool anybody(const FightState& fight, const Fighter&, const Effect&, const FighterList& targets) {
    return anyLive(fight, targets, [](const Fighter&) { return true; });
}

bool always(const FightState&, const Fighter&, const Effect&, const FighterList&) {
    return true;
}

bool hasHealthToGive(const FightState&, const Fighter& user, const Effect&, const FighterList&) {
    return user.health > 1;
}

bool wounded(const FightState& fight, const Fighter&, const Effect&, const FighterList& targets) {
    return anyLive(fight, targets,
                   [](const Fighter& each) { return each.health < each.greatestHealth; });
}

bool chargeable(const FightState& fight, const Fighter& user, const Effect& effect,
                const FighterList& targets) {
    return anyLive(fight, targets, [&](const Fighter& each) {
        return each.activeSkill() &&
               (!each.isGaugeFull() || (effect.whom.isSelf && each.id == user.id));
    });
}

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

bool hasItsState(const FightState& fight, const Fighter&, const Effect& effect,
                 const FighterList& targets) {
    return anyLive(fight, targets,
                   [&effect](const Fighter& each) { return hasStateToShorten(each, effect.kind); });
}

bool hasItsRaise(const FightState& fight, const Fighter&, const Effect& effect,
                 const FighterList& targets) {
    return anyLive(fight, targets,
                   [&](const Fighter& each) { return hasRaiseToCancel(fight, each, effect); });
}

// Kinds 22 to 53 that bring a state can be resisted; each has a chance to be avoided by.
constexpr KindRow kRows[] = {
    {1, always, harmTargets},
    {2, always, harmTargets, 0, 56},
    {3, always, harmTargets, 0, 55},
    {4, always, harmTargets},
    {5, hasHealthToGive, harmTargets},
    {6, wounded, healTargets},
    {7, wounded, healTargets},
    {8, wounded, healTargets},
    {9, wounded, healTargets},
    {10, chargeable, fillGauges},
    {11, anybody, raiseTargets, 0, 67},
    {12, anybody, raiseTargets, 0, 67},
    {13, anybody, raiseTargets, 0, 67},
    {14, anybody, raiseTargets, 0, 67},
    {15, anybody, raiseTargets, 0, 67},
    {16, anybody, raiseTargets, 0, 67},
    {17, anybody, raiseTargets, 0, 67},
    {18, anybody, raiseTargets, 0, 67},
    {19, anybody, raiseTargets, 0, 67},
    {20, anybody, raiseTargets, 0, 67},
    {21, anybody, raiseTargets, 0, 67},
    {22, anybody, giveState, 1, 58},
    {23, anybody, giveState, 2, 59},
    {25, anybody, giveState, 4, 60},
    {28, anybody, giveState},
    {30, hasItsState, shortenState},
    {31, hasItsState, shortenState},
    {32, hasItsState, shortenState},
    {33, hasItsState, shortenState},
    {34, poisonable, giveState, 8, 63},
    {35, hasItsState, shortenState},
    {36, charged, drainGauges, 0, 66},
    {37, anybody, putFirst},
    {38, always, harmTargets, 0, 57},
    {41, anybody, giveState, 11, 61},
    {42, anybody, giveStance},
    {43, anybody, healOverTime},
    {44, anybody, healOverTime},
    {45, anybody, healOverTime},
    {46, anybody, healOverTime},
    {47, hasItsRaise, cancelRaises},
    {48, hasItsRaise, cancelRaises},
    {49, anybody, giveState, 20, 64},
    {50, hasItsState, shortenState},
    {51, anybody, giveShield},
    {52, notOut, giveState, 14, 62},
    {53, anybody, giveState, 15, 65},
    {54, hasItsState, shortenState},
    {55, anybody, giveAvoidance},
    {56, anybody, giveAvoidance},
    {57, anybody, giveAvoidance},
    {58, anybody, giveAvoidance},
    {59, anybody, giveAvoidance},
    {60, anybody, giveAvoidance},
    {61, anybody, giveAvoidance},
    {62, anybody, giveAvoidance},
    {63, anybody, giveAvoidance},
    {64, anybody, giveAvoidance},
    {65, anybody, giveAvoidance},
    {66, anybody, giveAvoidance},
    {67, anybody, giveAvoidance},
    {68, hasItsState, shortenState},
    {69, always, harmTargets},
    {70, always, harmTargets, 0, 56},
};

constexpr std::array<const KindRow*, kMostKinds> byKind() {
    std::array<const KindRow*, kMostKinds> rows{};
    for (const KindRow& row : kRows) {
        rows[static_cast<size_t>(row.kind)] = &row;
    }
    return rows;
}

}  // namespace

const KindRow* kindRow(int kind) {
    static constexpr std::array<const KindRow*, kMostKinds> kByKind = byKind();
    const KindRow* const row =
        kind >= 0 && kind < kMostKinds ? kByKind[static_cast<size_t>(kind)] : nullptr;
    if (!row) {
        noteUnknown("kind of skill", kind);
    }
    return row;
}

bool isHarm(int kind) {
    return (kind >= 1 && kind <= 5) || kind == 38 || kind == 69 || kind == 70;
}

bool isInstantHealing(int kind) {
    return kind >= 6 && kind <= 9;
}

bool isHealing(int kind) {
    return isInstantHealing(kind) || (kind >= 43 && kind <= 46);
}

bool helpsOnce(const Fighter& fighter, int kind) {
    constexpr int kFillsGauge = 19;
    constexpr int kDrainsGauge = 20;
    if (kind == kFillsGauge) {
        return fighter.activeSkill() && !fighter.isGaugeFull();
    }
    if (kind == kDrainsGauge) {
        return fighter.activeSkill() && fighter.gauge > 0;
    }
    return fighter.health < fighter.greatestHealth;
}

int drawFrom(FightRandom& random, const std::vector<int>& span, bool withLast) {
    if (span.empty()) {
        return 0;
    }
    const int64_t width = static_cast<int64_t>(span[1]) - span[0];
    return width <= 0 ? span[0]
                      : static_cast<int>(span[0] + random.draw() % (width + (withLast ? 1 : 0)));
}

}  // namespace arenafight
