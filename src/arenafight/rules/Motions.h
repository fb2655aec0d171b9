#pragma once

#include <vector>

#include "arenafight/state/FightState.h"

// What fighters do from tick to tick.
namespace arenafight {

// Behind everything else that waits.
void enqueue(FightState& fight, Fighter& fighter, Motion motion);
// Behind what runs now.
void putNext(FightState& fight, Fighter& fighter, Motion motion);
// Takes everything away that he does. Each motion ends once, also one that never began.
void startAnew(FightState& fight, Fighter& fighter, std::vector<Motion> motions);
// One tick.
void moveOn(FightState& fight, Fighter& fighter);
// The skill for which he stood is over.
void endSkillMotion(FightState& fight, Fighter& fighter);

}  // namespace arenafight
