#pragma once

#include "arenafight/state/FightState.h"

// Raises, shields, revivals and the like, which hold for a time or as long as their triggers do.
namespace arenafight {

// Reads its numbers from its effect. It begins to count with the next look at the triggers.
void startEffect(FightState& fight, RunningEffect running);
// All effects of a skill that nobody has to use, or of the stage without an owner.
void startEffects(FightState& fight, const Fighter* owner, const std::vector<Effect>& effects,
                  bool isOn);
void cancelEffect(FightState& fight, RunningEffect& running);
// Those of a fighter who comes onto the field or leaves it.
void switchEffects(FightState& fight, FighterId owner, bool isOn);

// One tick: triggers, then times, then those that begin.
void judgeTriggers(FightState& fight);
void passEffects(FightState& fight);
void beginEffects(FightState& fight);

}  // namespace arenafight
