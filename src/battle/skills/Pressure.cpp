/*
 * Weakens a state that the party has just received while a pressure lies on it. pressNewState
 * lowers the state's factors and value down to a floor and then shortens its turns.
 * turnsPressedOff tells the loss of turns beforehand, for those who must reckon with it, such as
 * lengthenForm in the skill engine.
 */
#include "battle/skills/Pressure.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/rules/StateEnds.h"

namespace Quest {
namespace {

// Stops at the floor and leaves numbers at or below it alone. With a floor of 1 and an amount of
// 0.2, 1.5 becomes 1.3, 1.1 becomes 1 and 0.9 stays.
constexpr auto lower = [](auto& number, double amount, double least) {
    using Number = std::remove_reference_t<decltype(number)>;
    if (static_cast<double>(number) > least) {
        number = static_cast<Number>(std::max(static_cast<double>(number) - amount, least));
    }
};

bool isPressed(const AbnormalState& pressure, StateKind kind) {
    return contains(pressure.targetAbnormalTypes, kind);
}

}  // namespace

int turnsPressedOff(const Battle& battle, StateKind kind) {
    const AbnormalState& pressure = battle.field.status.state(StateKind::Pressure);
    // A negative count is taken as no turns, so that nobody gains any by pressure.
    return pressure.isInForce() && isPressed(pressure, kind) ? std::max(0, pressure.count) : 0;
}

// Whether a pressure is in force isn't asked here; keepState checks it before calling.
void pressNewState(Battle& battle, StateKind kind, bool isOverwritten, Outcome& outcome) {
    const AbnormalState& pressure = battle.field.status.state(StateKind::Pressure);
    AbnormalState& state = battle.field.status.state(kind);
    const bool isCounted = kind == StateKind::CountedEvasion || kind == StateKind::CountedDamageCut;
    // While the party strikes its states are left alone.
    if (!isPressed(pressure, kind) || isCounted || state.versus ||
        (battle.turn == Team::Allies && battle.marks.firstAttackRequested)) {
        return;
    }
    // Factors never weaken whom they were meant to strengthen.
    const double least = kind == StateKind::EnemyDamageCutToAttack ? 0 : 1;
    for (double& each : state.conditionCoefficients) {
        lower(each, pressure.coefficient, least);
    }
    // Other states keep other numbers there.
    const bool isBySlot = kind == StateKind::SlotFactorUp || kind == StateKind::SecondSlotFactorUp;
    if (isBySlot) {
        for (float& each : state.coefficients) {
            lower(each, pressure.coefficient, least);
        }
    }
    if (!state.isByMatch()) {
        // Has to be worked out before the coefficient is lowered below. For a slot state at 1.2
        // under a pressure of 0.3 nothing is left above 1, so its list of coefficients is switched
        // off as well.
        const bool isWorthNothing =
            state.coefficient > least && state.coefficient - pressure.coefficient <= least;
        state.coefficientsEnabled &= !(isBySlot && isWorthNothing && !state.coefficients.empty());
        lower(state.coefficient, pressure.coefficient, least);
        lower(state.minCoefficient, pressure.coefficient, least);
    }
    // A flat amount, not a factor, so it may go down to 0.
    lower(state.value, static_cast<double>(pressure.value), 0);
    state.pressureRequested = true;
    const int turns = pressure.count;
    // One in its forerunner's place has no turns of its own.
    if (turns > 0 && state.hpCondition <= 0 && kind != StateKind::StoredLastTap && !isOverwritten) {
        shortenState(battle, kind, turns, outcome);
    }
}

}  // namespace Quest
