#pragma once

#include "arenafight/state/FightState.h"

namespace arenafight {

enum class FallCheck { Later, Now };

// A shield protects him, of his own or of a passive skill.
bool isShielded(const FightState& fight, const Fighter& fighter);
// What shields let through of a harm.
int pastShields(FightState& fight, Fighter& target, int harm);
// Takes health off. "by" is nobody or the target himself for harm that comes by itself.
void hurt(FightState& fight, Fighter& target, int amount, FighterId by, FallCheck check);
// In a fight for survival: the last of the others may be beaten now.
void noteOverkill(FightState& fight, const Fighter& target);
// Answers how much was healed.
int heal(FightState& fight, Fighter& target, int amount, FighterId by);

// Whoever has no health left falls, unless something saves him.
void checkFall(FightState& fight, Fighter& fighter, FighterId by);
// Ends the last act for which somebody was held from falling.
void endLastAct(FightState& fight, Fighter& fighter);
// Counts a fall that is under way, whatever caused it.
void countFall(FightState& fight, Fighter& fighter);
// Somebody leaves the field for good: his claims go with him.
void dropClaims(FightState& fight, Fighter& fighter);

bool hasFallenWhole(const FightState& fight, Team team);

}  // namespace arenafight
