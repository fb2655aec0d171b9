#pragma once

#include "arenafight/state/FightState.h"

// What fighters are worth with all that raises and halves their values.
namespace arenafight {

int greatestHealthOf(const Fighter& fighter);
int attackOf(const Fighter& fighter);
int restorationOf(const Fighter& fighter);
int armourOf(const Fighter& fighter);
int speedOf(const Fighter& fighter);
int raiseOf(const Fighter& fighter, Raise raise);
// What raises the whole team at once.
int raiseOf(const FightState& fight, Team team, Raise raise);
// How fast the gauge of the active skill fills.
float chargeRateOf(const Fighter& fighter);

// Sums up anew what raises everybody, and brings health on the field to its new bounds.
void sumUpRaises(FightState& fight);

}  // namespace arenafight
