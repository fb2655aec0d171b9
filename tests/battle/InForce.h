#pragma once

#include "battle/actors/Battle.h"

namespace Quest {

// A state in force, as a skill leaves it; its numbers are up to the test.
inline AbnormalState& putInForce(Battle& battle, StateKind kind, int turns) {
    AbnormalState& state = battle.field.status.state(kind);
    state.abnormalState = kind;
    state.isActive = true;
    state.turn = turns;
    return state;
}

}  // namespace Quest
