#pragma once

#include "battle/data/Codes.h"

// What captains' and members' skills make of the characters' slots.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;

// Slots that suit a character by a skill, whatever its attribute.
void suitSlots(Battle& battle);

// How often a slot comes, after all that captains change about it.
int slotRate(const Battle& battle, int code, int rate, const Actor& actor);
// Those who do so are seen to act when slots were drawn.
void noteSlotRates(const Battle& battle, Outcome& outcome);
// Captains may turn a slot that is drawn into another.
Slot convertedByCaptains(Battle& battle, const Actor& actor, Slot slot, Outcome& outcome);
// The same for the slots that lie there already, and for states that turn slots into others. With
// "keeps" those that must stay are left alone.
void convertSlotsByCaptains(Battle& battle, Outcome& outcome);
void convertSlotsByStates(Battle& battle, bool keeps, Outcome& outcome);

// Members give others the slot with which they begin the battle.
void giveFirstSlots(Battle& battle, Outcome& outcome);

// A character with a slot was tapped: what that sets off.
void answerTappedSlot(Battle& battle, Actor& ally, Outcome& outcome);
// Its attack has ended: captains count its slot, and may turn it where a weakness was struck.
void countUsedSlot(Battle& battle, const Actor& ally);
void convertAfterWeakness(Battle& battle, Actor& ally, Outcome& outcome);
// It keeps its slot after an attack that was timed so.
bool keepsSlot(const Battle& battle, const Actor& ally, Outcome& outcome);

// Whether a perfect tap leaves the character the meat or sorbel that its attack has brought out.
// With an outcome those who see to that are seen to act.
bool keepsMeal(const Battle& battle, const Actor& actor, Slot slot, Outcome* outcome = nullptr);
// What members' skills add to what meat heals.
int64_t extraMealHealing(const Battle& battle, const Actor& actor, Outcome& outcome);

}  // namespace Quest
