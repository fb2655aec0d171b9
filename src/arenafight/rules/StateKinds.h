#pragma once

#include "arenafight/rules/Kinds.h"

// Effects that give and shorten states, and those that change who acts next.
namespace arenafight {

void giveState(EffectUse& use);
void shortenState(EffectUse& use);
void giveStance(EffectUse& use);
void healOverTime(EffectUse& use);
void giveShield(EffectUse& use);
void giveAvoidance(EffectUse& use);
void putFirst(EffectUse& use);

bool canBePoisoned(const Fighter& fighter);
bool hasStateToShorten(const Fighter& fighter, int kind);
// Whether he avoids it; draws once if he has a chance to.
bool avoids(FightState& fight, const Fighter& fighter, int avoidance);

// One tick less for all; the fallen lose theirs at once.
void passStates(FightState& fight, Fighter& fighter);
void passHealings(FightState& fight, Fighter& fighter);

}  // namespace arenafight
