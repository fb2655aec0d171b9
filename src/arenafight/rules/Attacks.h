#pragma once

#include "arenafight/state/FightState.h"

// How fighters strike each other.
namespace arenafight {

void beginAttack(FightState& fight, Fighter& fighter, Motion& motion);
void attack(FightState& fight, Fighter& fighter, Motion& motion);
void endAttack(FightState& fight, Fighter& fighter, const Motion& motion);

// What he gets back from somebody who strikes back.
void beginCounter(FightState& fight, Fighter& fighter, Motion& motion);
void endCounter(FightState& fight, Fighter& fighter, const Motion& motion);
bool canStrikeBack(const Fighter& fighter);

// Takes a fighter out of whatever he does; his fall is looked at if he has no health left.
void stagger(FightState& fight, Fighter& target);
// Whether an attack may choose somebody now.
bool canBeAttacked(const FightState& fight, FighterId id);
// Where the attacker stands while he strikes.
Place placeOfAttack(const Fighter& attacker, const Fighter& target);

}  // namespace arenafight
