#pragma once

#include "battle/data/StateKind.h"

namespace Quest {

struct Battle;
struct Outcome;

// A pressure on the party lowers states that have just been set, and takes turns off them, but for
// those that have taken another's place.
void pressNewState(Battle& battle, StateKind state, bool isOverwritten, Outcome& outcome);
// How many of its turns a pressure will take off.
int turnsPressedOff(const Battle& battle, StateKind state);

}  // namespace Quest
