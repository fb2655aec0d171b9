#pragma once

#include "battle/data/Codes.h"
#include "battle/data/PassiveEffects.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct PassiveSkill;

// Two captains go into other forms at a swipe, and need power for the strongest: the gears live on
// meat and perfect taps, Renko on a slot of its own. Forms are counted from -1, the character
// itself.

// The captain's skills have been read: takes over what they say about his power.
void readPower(Actor& captain, const PassiveSkill& skill);

// Meat that is enough for the strongest form of the gears.
bool hasEatenEnough(const Actor& captain);
bool canChangeGear(const Battle& battle, const Actor& captain, CaptainEffect action);
void changeGear(Battle& battle, Actor& captain, CaptainEffect action, Outcome& outcome);
// Captains change: the gears need new power then.
void loseGearPower(Actor& captain);
// He goes back to his own form.
void leaveGear(Battle& battle, Actor& captain, Outcome& outcome);

// The party has picked up meat, the captain's attack was timed perfectly, an ally has struck.
void countMeal(Battle& battle);
void gainPowerByTap(const Battle& battle, Actor& captain);
void gainPowerBySlot(Battle& battle, Slot slot);
// A turn in which the party has attacked wears the strongest forms down.
void drainPower(Battle& battle, Outcome& outcome);
void drainPower(Battle& battle, Actor& captain, Outcome& outcome);
// Renko pays with health as a turn begins; a party that can't leaves him tired.
void payForPower(Battle& battle, Outcome& outcome);

}  // namespace Quest
