#pragma once

#include "battle/data/StateKind.h"

namespace Quest {

struct Battle;
struct Outcome;

// What states in force make of one that has just been set: one raises it, a pressure lowers it and
// takes turns off.
void raiseNewState(Battle& battle, StateKind state);
void pressNewState(Battle& battle, StateKind state, Outcome& outcome);
// How many of its turns a pressure will take off.
int turnsPressedOff(const Battle& battle, StateKind state);

}  // namespace Quest
