#pragma once

#include "arenafight/rules/Kinds.h"

// Effects that start and cancel raises.
namespace arenafight {

void raiseTargets(EffectUse& use);
void cancelRaises(EffectUse& use);

bool hasRaiseToCancel(const FightState& fight, const Fighter& fighter, const Effect& effect);
// Whether a raise does harm, so that it can be avoided.
bool isLoss(const Effect& effect);

}  // namespace arenafight
