#pragma once

#include "arenafight/state/FightState.h"

// What fighters can do without being asked.
namespace arenafight {

// Kinds of abilities that lower the harm of skills, by what they lower.
enum class Protection { FromShares = 12, FromFixed = 13, FromPiercing = 16, FromCaptains = 17 };

float protect(const FightState& fight, const Fighter& attacker, const Fighter& target,
              Protection protection, float factor, bool isUnattributed, int& changes);
// What abilities make of a harm; notes in "changes" what lowered or raised it.
int changedByAbilities(const FightState& fight, const Fighter& attacker, const Fighter& target,
                       int harm, bool isUnattributed, int& changes);

// Lets everybody who is to get a state try to resist it, and those whom their abilities protect.
void resist(FightState& fight, const FighterList& targets, int abilityKind);

// Abilities that act every so many ticks.
void passPeriods(FightState& fight, Fighter& fighter);

}  // namespace arenafight
