#pragma once

#include "arenafight/state/FightState.h"

namespace arenafight {

// What armour leaves of a harm; a guard doubles it.
int pastArmour(const Fighter& target, int harm, bool isGuarded = false);
// The harm of a strike with a part of the attacker's strength, before shields.
int strikeHarm(const FightState& fight, const Fighter& attacker, const Fighter& target,
               const Motion& attack, int& changes);

}  // namespace arenafight
