#pragma once

#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// What others make of a state that has just been set: state 136 raises it, a pressure lowers it.
void raiseNewState(Battle& battle, Actor& user, StateKind state, Outcome& outcome);
void pressNewState(Battle& battle, Actor& user, StateKind state, Outcome& outcome);

}  // namespace Quest
