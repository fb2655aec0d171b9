/*
 * Lets a pressure in force weaken a state of the party that has just been set. It first sorts out
 * the states that are exempt, then lowers factors and value down to a floor, and last takes turns
 * off through shortenState.
 */
#include "battle/skills/NewStates.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/StateEnds.h"

namespace Quest {
namespace {

constexpr auto lower = [](auto& number, double amount, double least) {
    using Number = std::remove_reference_t<decltype(number)>;
    // A number already at or below the floor is left alone; otherwise 0.8 would be raised to a
    // floor of 1. Taking 0.5 from 1.3 stops at 1.
    if (static_cast<double>(number) > least) {
        number = static_cast<Number>(std::max(static_cast<double>(number) - amount, least));
    }
};

}  // namespace

void pressNewState(Battle& battle, StateKind kind, Outcome& outcome) {
    const AbnormalState& pressure = battle.field.status.state(StateKind::Pressure);
    AbnormalState& state = battle.field.status.state(kind);
    const auto isMeant = [kind](int target) { return target == static_cast<int>(kind); };
    const bool isCounted = kind == StateKind::CountedEvasion || kind == StateKind::CountedDamageCut;
    // While the party strikes its states are left alone.
    if (std::ranges::none_of(pressure.targetAbnormalTypes, isMeant) || isCounted || state.versus ||
        battle.marks.firstAttackRequested) {
        return;
    }
    // Factors never weaken whom they were meant to strengthen.
    const double least = kind == StateKind::EnemyDamageCutToAttack ? 0 : 1;
    for (double& each : state.conditionCoefficients) {
        lower(each, pressure.coefficient, least);
    }
    for (float& each : state.coefficients) {
        lower(each, pressure.coefficient, least);
    }
    // With four or more conditional coefficients only the lists are lowered, and the single
    // coefficient and its minimum stay.
    if (state.conditionCoefficients.size() < 4) {
        lower(state.coefficient, pressure.coefficient, least);
        lower(state.minCoefficient, pressure.coefficient, least);
    }
    lower(state.value, static_cast<double>(pressure.value), 0);
    const int turns = pressure.count;
    // States tied to a health condition keep their turns, though their strength was lowered above.
    if (turns > 0 && state.hpCondition <= 0 && kind != StateKind::StoredLastTap) {
        shortenState(battle, kind, turns, outcome);
    }
}

}  // namespace Quest
