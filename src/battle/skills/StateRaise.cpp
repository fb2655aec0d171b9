/*
 * Raises the numbers of a state and keeps count of how often that was done. raiseState asks
 * whether the state may still be raised, lets raiseNumbers apply the Raise to the fields that its
 * kind uses, and counts the raise only if at least one number grew. raiseNewState takes its Raise
 * from the BuffIncrease state and then goes the same way.
 */
#include "battle/skills/StateRaise.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"

namespace Quest {
namespace {

bool mayPileUp(const AbnormalState& state) {
    // Without pileupExpand a count of 0 or 1 still lets a raise through; with it, 2 and 3 do so as
    // well.
    return state.pileUpCount < (state.pileupExpand ? PILED_UP : 2);
}

void countPileUp(AbnormalState& state) {
    // A first raise takes 0 to 2, or 1 to 3, which shuts mayPileUp until the state is expanded. A
    // raise after that goes to 4, so a state expanded early passes through 0, 2 and 4.
    state.pileUpCount = state.pileUpCount < 2 ? state.pileUpCount + 2
                        : state.pileupExpand  ? std::max(state.pileUpCount, PILED_UP)
                                              : state.pileUpCount;
    state.pileUpRequested = true;
}

template <class Number>
bool raiseOne(Number& number, const Raise& raise) {
    const Number before = number;
    // For a whole type the cast drops the fraction: 10 raised to 10.5 stays 10 and counts as not
    // raised.
    number = static_cast<Number>(raise(static_cast<double>(number)));
    return before < number;
}

template <class Number>
bool raiseAll(std::vector<Number>& numbers, const Raise& raise, bool raisesNothing = false) {
    bool isHigher = false;
    for (Number& number : numbers) {
        // The |= goes on after a first success, so that later numbers are raised too. Numbers at 0
        // stay there unless raisesNothing is set.
        isHigher |= (number > 0 || raisesNothing) && raiseOne(number, raise);
    }
    return isHigher;
}

bool raiseNumbers(AbnormalState& state, const Raise& raise) {
    if (raise.isOfValue) {
        return state.value > 0 && raiseOne(state.value, raise);
    }
    if (state.isByMatch()) {
        return raiseAll(state.conditionCoefficients, raise);
    }
    const bool isByTiming = state.abnormalState == StateKind::ChainByTiming;
    // Factors of changed slots stay as they are.
    bool isHigher = (isByTiming || state.abnormalState == StateKind::SlotFactorUp) &&
                    raiseAll(state.coefficients, raise, isByTiming);
    // Where each slot has a number of its own, the common one says nothing.
    const bool isCommon = state.coefficients.empty() || state.coefficient != 1;
    const bool raisesNothing = state.abnormalState == StateKind::EnemyDamageCutToAttack;
    isHigher |=
        isCommon && (state.coefficient > 0 || raisesNothing) && raiseOne(state.coefficient, raise);
    isHigher |= isCommon && state.minCoefficient > 0 && raiseOne(state.minCoefficient, raise);
    return isHigher;
}

}  // namespace

double Raise::operator()(double number) const {
    switch (kind) {
    case Kind::Add: return number + amount;
    case Kind::SetTo: return std::max(number, amount);
    // The limit holds back only the growth: 3 times 2 under a limit of 5 gives 5, but a 6 stays 6
    // and isn't lowered.
    case Kind::Multiply: return std::max(number, std::min(number * amount, limit));
    }
    return number;
}

bool raiseState(AbnormalState& state, const Raise& raise) {
    if (!state.isInForce() || !mayPileUp(state) || !raiseNumbers(state, raise)) {
        return false;
    }
    countPileUp(state);
    return true;
}

void raiseNewState(Battle& battle, StateKind kind) {
    const AbnormalState& source = battle.field.status.state(StateKind::BuffIncrease);
    AbnormalState& state = battle.field.status.state(kind);
    const auto isMeant = [kind](int target) { return target == static_cast<int>(kind); };
    // An empty list of targets covers no kind, whereas empty badStates cover every ailment.
    if (std::ranges::none_of(source.targetAbnormalTypes, isMeant) ||
        !coversAnyOf(state, source.badStates)) {
        return;
    }
    using Kind = Raise::Kind;
    const Raise raises[]{
        {Kind::Add, source.plusCoefficient},
        {Kind::SetTo, source.fixedCoefficient},
        {Kind::Add, static_cast<double>(source.plusValue), 0, true},
        {Kind::SetTo, static_cast<double>(source.fixedValue), 0, true},
    };
    // The first of its numbers counts.
    const auto* const raise =
        std::ranges::find_if(raises, [](const Raise& each) { return each.amount != 0; });
    if (raise != std::end(raises)) {
        raiseState(state, *raise);
    }
}

}  // namespace Quest
