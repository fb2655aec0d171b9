#pragma once

#include "arenafight/state/FightState.h"

// What follows when somebody leaves the field, or comes back to it.
namespace arenafight {

// The open board counts down, and a new one opens for the first who fell.
void passBoard(FightState& fight);
void openBoard(FightState& fight);

void bringReserves(FightState& fight);
// A team of which everybody is out has lost some of them for good.
void defeatWhoIsOut(FightState& fight);
void bringBackWhoWasOut(FightState& fight);

}  // namespace arenafight
