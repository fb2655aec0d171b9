#pragma once

#include "arenafight/rules/Kinds.h"

// Effects that change health and gauges.
namespace arenafight {

void harmTargets(EffectUse& use);
void healTargets(EffectUse& use);
void fillGauges(EffectUse& use);
void drainGauges(EffectUse& use);

// What an effect that the user pays with his health does to each target.
int paidHarm(const Fighter& user, const Effect& effect);
// Fills the gauge by a share of its size; below 0 it falls.
void changeGauge(Fighter& fighter, double share);
// Notes for super skills that the effect has reached somebody.
void touch(EffectUse& use, const Fighter& target);

}  // namespace arenafight
