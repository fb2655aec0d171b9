#pragma once

#include "battle/data/StateKind.h"

namespace Quest {

struct Battle;
struct Outcome;

// What states in force make of one that has just been set: one raises it, a pressure lowers it and
// takes turns off.
void raiseNewState(Battle& battle, StateKind state);
void pressNewState(Battle& battle, StateKind state, Outcome& outcome);

}  // namespace Quest
