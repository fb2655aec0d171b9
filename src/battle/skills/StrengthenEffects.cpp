#include <algorithm>
#include <cmath>
#include <optional>

#include "battle/data/EffectTypes.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/StateEnds.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/StateLists.h"

namespace Quest {
namespace {

constexpr int PILED_UP = 4;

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
    return state.pileUpCount < (state.pileupExpand ? PILED_UP : 2);
}

// A state can be raised once, and once more after it was expanded.
void countPileUp(AbnormalState& state) {
    state.pileUpCount = state.pileUpCount < 2    ? state.pileUpCount + 2
                        : state.pileupExpand ? std::max(state.pileUpCount, PILED_UP)
                                             : state.pileUpCount;
    state.pileUpRequested = true;
}

template <class Number>
void raiseAll(std::vector<Number>& numbers, const Raise& raise) {
    for (Number& number : numbers) {
        if (number > 0) {
            number = static_cast<Number>(raise(number));
        }
    }
}

bool raiseState(AbnormalState& state, const Raise& raise) {
    if (!state.isInForce() || !mayPileUp(state)) {
        return false;
    }
    if (raise.isOfValue) {
        if (state.value < 1) {
            return false;
        }
        state.value = scaled(1, raise(static_cast<double>(state.value)));
    } else if (state.conditionCoefficients.size() >= 4) {
        raiseAll(state.conditionCoefficients, raise);
    } else {
        raiseAll(state.coefficients, raise);
        for (double* const number : {&state.coefficient, &state.minCoefficient}) {
            *number = *number > 0 ? raise(*number) : *number;
        }
    }
    countPileUp(state);
    return true;
}

// States that cut damage and were lowered already are left alone.
bool isLowered(const AbnormalState& state) {
    return state.reductionDecreaseState != 0 && (state.abnormalState == StateKind::DamageCut ||
                                                 state.abnormalState == StateKind::Evasion ||
                                                 state.abnormalState == StateKind::Parry);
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
        return std::ranges::find(state.badStates, each) != state.badStates.end();
    });
}

}  // namespace

bool increaseBuffs(EffectRun& run) {
    const std::optional<Raise> raise = raiseOf(run.arguments);
    const std::vector<int> covered = run.arguments.integers("badstates");
    bool isRaised = false;
    for (const StateKind kind : withAlike(run.arguments.integers("target_abnormal_types"))) {
        AbnormalState& state = run.status.state(kind);
        isRaised |= raise && !isLowered(state) && coversAnyOf(state, covered) &&
                    raiseState(state, *raise);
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
        AbnormalState moved = run.status.state(kind);
        moved.abnormalState = other;
        moved.pileUpCount = PILED_UP;
        moved.pileupExpand = false;
        moved.ignoreObliterate = false;
        moved.doubleStateCoefficient = run.arguments.number("coefficient");
        run.status.state(other) = std::move(moved);
        endState(run.battle, kind, run.outcome);
        run.outcome.entries.push_back(StateChange{other, nullptr, true});
        isDoubled = true;
    }
    return isDoubled;
}

bool expandBuffs(EffectRun& run) {
    bool isExpanded = false;
    for (const StateKind kind : withAlike(run.arguments.integers("badstates"))) {
        AbnormalState& state = run.status.state(kind);
        if (state.isInForce() && !state.pileupExpand && !isLowered(state)) {
            state.pileupExpand = state.pileUpRequested = true;
            isExpanded = true;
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
            state.reductionDecreaseState = 1;
            state.coefficient = std::max(0.0, state.coefficient - amount);
            isWeaker = true;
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
    if (giveState(run)) {
        return true;
    }
    AbnormalState& state = run.status.state(StateKind::StoredLastTap);
    if (!run.arguments.has("coefficient") || state.coefficient >= state.maxCoefficient) {
        return false;
    }
    state.coefficient = std::min(state.coefficient + run.arguments.number("coefficient"),
                                 state.maxCoefficient);
    state.multiLastTapEnhanceRequested = true;
    return true;
}

}  // namespace Quest
