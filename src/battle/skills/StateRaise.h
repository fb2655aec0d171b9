#pragma once

#include <algorithm>

#include "battle/actors/AbnormalState.h"
#include "battle/data/Contains.h"
#include "battle/data/StateKind.h"

namespace Quest {

struct Battle;

// The count of a state that was raised as often as it can be.
constexpr int PILED_UP = 4;

// How a number of a state is raised: by an amount, to an amount, or times a rate up to a limit.
struct Raise {
    enum class Kind { Add, SetTo, Multiply };
    Kind kind = Kind::Add;
    double amount = 0;
    double limit = 0;
    bool isOfValue = false;

    double operator()(double number) const;
};

// A state can be raised once, and once more after it was expanded. Whether it is stronger now.
bool raiseState(AbnormalState& state, const Raise& raise);
// States about ailments are raised only where they are about one of these; none means all.
template <class Ailments>
bool coversAnyOf(const AbnormalState& state, const Ailments& ailments) {
    const bool asks = state.abnormalState == StateKind::AilmentDamageUp ||
                      state.abnormalState == StateKind::SecondAilmentDamageUp;
    return !asks || ailments.empty() || std::ranges::any_of(ailments, [&state](auto ailment) {
        return contains(state.badStates, ailment);
    });
}
// A state in force may let others begin stronger.
void raiseNewState(Battle& battle, StateKind state);

}  // namespace Quest
