#pragma once

#include "battle/data/PassiveEffects.h"

namespace Quest {

struct Battle;
struct Outcome;
struct PassiveEffect;
struct PassiveSkill;

// Blows that captains and the ship deal by themselves: after the party's attacks, before a wave's
// first turn, or in revenge; at whoever is marked by now.
void strikeAsSeen(Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
                  Outcome& outcome);
// Whether it is seen before it hurts.
bool isSeenAhead(const PassiveEffect& effect);
// All effects for that moment that act now, of everybody, but those that are seen ahead: each of
// these strikes by itself.
void strikeBySkills(Battle& battle, CaptainTrigger trigger, Outcome& outcome);

}  // namespace Quest
