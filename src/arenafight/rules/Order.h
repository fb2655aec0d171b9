#pragma once

#include "arenafight/state/FightState.h"

// Who acts next.
namespace arenafight {

void sortOrder(FightState& fight);
// All claims of somebody who comes onto the field, or whose skill is reserved.
void joinOrder(FightState& fight, const Fighter& fighter);
void leaveOrder(FightState& fight, FighterId who);

void growTimers(FightState& fight);
void growTimers(Fighter& fighter);
// After his turn: the largest timer, which has brought it, starts from 0.
void beginAnew(Fighter& fighter);
// Nobody aims at him any more.
void forgetTarget(FightState& fight, FighterId who);
// The first who may act now, or nobody.
FighterId nextToAct(const FightState& fight, bool withCaptains = true);

}  // namespace arenafight
