#pragma once

#include "battle/data/StateKind.h"

namespace Quest {

struct Battle;
struct Territory;

// Captains who answer states and territories of a kind owe an answer from now on, if they can act
// as these are given.
void awaitState(Battle& battle, StateKind given);
void noteTerritory(Battle& battle, const Territory& territory);

}  // namespace Quest
