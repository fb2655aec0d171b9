#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "battle/data/Contains.h"
#include "battle/data/EffectTypes.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/StateEnds.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/StateLists.h"

namespace Quest {
namespace {

constexpr int kPiledUp = 4;

// How a number of a state is raised: by an amount, to an amount, or times a rate up to a limit.
struct Raise {
    enum class Kind { Add, SetTo, Multiply };
    Kind kind = Kind::Add;
    double amount = 0;
    double limit = 0;
    bool isOfValue = false;

    double operator()(double number) const {
        switch (kind) {
        case Kind::Add: return number + amount;
        case Kind::SetTo: return std::max(number, amount);
        case Kind::Multiply: return std::max(number, std::min(number * amount, limit));
        }
        return number;
    }
};

std::optional<Raise> raiseOf(const Arguments& arguments) {
    using Kind = Raise::Kind;
    const struct {
        const char* key;
        Raise raise;
        const char* limit;
    } rows[] = {
        {"plus_coefficient", {Kind::Add}, ""},
        {"fixed_coefficient", {Kind::SetTo}, ""},
        {"multiple_coefficient", {Kind::Multiply}, "limit_coefficient"},
        {"plus_value", {Kind::Add, 0, 0, true}, ""},
        {"fixed_value", {Kind::SetTo, 0, 0, true}, ""},
        {"multiple_value", {Kind::Multiply, 0, 0, true}, "limit_value"},
    };
    for (const auto& row : rows) {
        if (!arguments.text(row.key).empty()) {
            Raise raise = row.raise;
            raise.amount = arguments.number(row.key);
            raise.limit = arguments.number(row.limit);
            return raise;
        }
    }
    return std::nullopt;
}

bool mayPileUp(const AbnormalState& state) {
    return state.pileUpCount < (state.pileupExpand ? kPiledUp : 2);
}

// A state can be raised once, and once more after it was expanded.
void countPileUp(AbnormalState& state) {
    state.pileUpCount = state.pileUpCount < 2 ? state.pileUpCount + 2
                        : state.pileupExpand  ? std::max(state.pileUpCount, kPiledUp)
                                              : state.pileUpCount;
    state.pileUpRequested = true;
}

template <class Number>
bool raiseOne(Number& number, const Raise& raise) {
    const Number before = number;
    number = static_cast<Number>(raise(static_cast<double>(number)));
    return before < number;
}

template <class Number>
bool raiseAll(std::vector<Number>& numbers, const Raise& raise, bool raisesNothing = false) {
    bool isHigher = false;
    for (Number& number : numbers) {
        isHigher |= (number > 0 || raisesNothing) && raiseOne(number, raise);
    }
    return isHigher;
}

bool raiseNumbers(AbnormalState& state, const Raise& raise) {
    if (raise.isOfValue) {
        return state.value > 0 && raiseOne(state.value, raise);
    }
    if (state.conditionCoefficients.size() >= 4) {
        return raiseAll(state.conditionCoefficients, raise);
    }
    bool isHigher =
        raiseAll(state.coefficients, raise, state.abnormalState == StateKind::ChainByTiming);
    // Where each slot has a number of its own, the common one says nothing.
    const bool isCommon = state.coefficients.empty() || state.coefficient != 1;
    const bool raisesNothing = state.abnormalState == StateKind::EnemyDamageCutToAttack;
    isHigher |=
        isCommon && (state.coefficient > 0 || raisesNothing) && raiseOne(state.coefficient, raise);
    isHigher |= isCommon && state.minCoefficient > 0 && raiseOne(state.minCoefficient, raise);
    return isHigher;
}

bool raiseState(AbnormalState& state, const Raise& raise) {
    if (!state.isInForce() || !mayPileUp(state) || !raiseNumbers(state, raise)) {
        return false;
    }
    countPileUp(state);
    return true;
}

// States that cut damage and were lowered already are left alone.
bool isLowered(const AbnormalState& state) {
    return state.reductionDecreaseState != 0 &&
           (state.abnormalState == StateKind::DamageCut ||
            state.abnormalState == StateKind::Evasion || state.abnormalState == StateKind::Parry);
}

StateKind doubleOf(StateKind kind) {
    switch (kind) {
    case StateKind::AttackUp: return StateKind::SecondAttackUp;
    case StateKind::AttributeInfluence: return StateKind::SecondAttributeInfluence;
    case StateKind::SlotFactorUp: return StateKind::SecondSlotFactorUp;
    default: return StateKind::None;
    }
}

bool cutsDamage(StateKind kind) {
    switch (kind) {
    case StateKind::DamageCut:
    case StateKind::Evasion:
    case StateKind::EnemyEvasion:
    case StateKind::EnemyDamageCut:
    case StateKind::Parry:
    case StateKind::EnemyParry:
    case StateKind::CountedDamageCut: return true;
    default: return false;
    }
}

bool coversAnyOf(const AbnormalState& state, const std::vector<int>& states) {
    const bool asks = state.abnormalState == StateKind::AilmentDamageUp ||
                      state.abnormalState == StateKind::SecondAilmentDamageUp;
    return !asks || states.empty() || std::ranges::any_of(states, [&state](int each) {
        return contains(state.badStates, each);
    });
}

}  // namespace

bool increaseBuffs(EffectRun& run) {
    const std::optional<Raise> raise = raiseOf(run.arguments);
    const std::vector<int> covered = run.arguments.integers("badstates");
    bool isRaised = false;
    for (const StateKind kind : withAlike(run.arguments.integers("target_abnormal_types"))) {
        AbnormalState& state = run.status.state(kind);
        if (raise && !isLowered(state) && coversAnyOf(state, covered)) {
            AbnormalState raised = state;
            isRaised |= raiseState(run.isAsked ? raised : state, *raise);
        }
    }
    return isRaised;
}

// A state moves on to a kind that comes on top of a new one of the old kind.
bool doubleBuffs(EffectRun& run) {
    bool isDoubled = false;
    for (const StateKind kind : withAlike(run.arguments.integers("badstates"))) {
        const StateKind other = doubleOf(kind);
        if (other == StateKind::None || run.status.state(kind).turn == 0 ||
            run.status.state(other).turn > 0) {
            continue;
        }
        isDoubled = true;
        if (run.isAsked) {
            continue;
        }
        AbnormalState moved = run.status.state(kind);
        moved.abnormalState = other;
        moved.pileUpCount = kPiledUp;
        moved.pileupExpand = false;
        moved.ignoreObliterate = false;
        moved.doubleStateCoefficient = run.arguments.number("coefficient");
        run.status.state(other) = std::move(moved);
        endState(run.battle, kind, run.outcome);
        beginState(run.battle, other, run.outcome);
    }
    return isDoubled;
}

bool expandBuffs(EffectRun& run) {
    bool isExpanded = false;
    for (const StateKind kind : withAlike(run.arguments.integers("badstates"))) {
        AbnormalState& state = run.status.state(kind);
        if (state.isInForce() && !state.pileupExpand && !isLowered(state)) {
            isExpanded = true;
            if (!run.isAsked) {
                state.pileupExpand = state.pileUpRequested = true;
            }
        }
    }
    return isExpanded;
}

bool weakenCuts(EffectRun& run) {
    const std::vector<int> codes = run.arguments.integers("badstates");
    const std::vector<double> amounts = run.arguments.numbers("coefficients");
    bool isWeaker = false;
    const auto weaken = [&](StateKind kind, double amount) {
        AbnormalState& state = run.status.state(kind);
        if (cutsDamage(kind) && state.turn > 0 && state.pileUpCount == 0 && !state.pileupExpand &&
            state.reductionDecreaseState == 0) {
            isWeaker = true;
            if (!run.isAsked) {
                state.reductionDecreaseState = 1;
                state.coefficient = std::max(0.0, state.coefficient - amount);
            }
        }
    };
    for (size_t i = 0; i < codes.size(); ++i) {
        const StateInfo& info = infoOf(static_cast<StateKind>(codes[i]));
        const double amount = i < amounts.size() ? amounts[i] : 0;
        weaken(info.kind, amount);
        if (info.kind == StateKind::DamageCut) {
            weaken(StateKind::CountedDamageCut, amount);
        }
    }
    return isWeaker;
}

bool strengthenStoredTap(EffectRun& run) {
    if (run.isAsked) {
        return mayKeepBack(run.battle) || giveState(run);
    }
    if (keepBack(run.battle, run.effect, run.outcome)) {
        return true;
    }
    AbnormalState& state = run.status.state(StateKind::StoredLastTap);
    if (giveState(run)) {
        // It waits for a last tap, however many turns that takes.
        state.turnFrozen = true;
        return true;
    }
    if (!run.arguments.has("coefficient") || state.coefficient >= state.maxCoefficient) {
        return false;
    }
    state.coefficient =
        std::min(state.coefficient + run.arguments.number("coefficient"), state.maxCoefficient);
    state.multiLastTapEnhanceRequested = true;
    return true;
}

// A state lets others begin stronger, by the first of its numbers.
void raiseNewState(Battle& battle, StateKind kind) {
    const AbnormalState& source = battle.field.status.state(StateKind::BuffIncrease);
    AbnormalState& state = battle.field.status.state(kind);
    const auto isMeant = [kind](int target) { return target == static_cast<int>(kind); };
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
    const auto* const raise =
        std::ranges::find_if(raises, [](const Raise& each) { return each.amount != 0; });
    if (raise != std::end(raises)) {
        raiseState(state, *raise);
    }
}

}  // namespace Quest
