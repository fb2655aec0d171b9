#pragma once

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct BattleField;
struct Outcome;

// The slot that a code of a skill or quest means, for a character of an attribute. An unknown code
// means a blank one.
Slot slotOf(int code, Attribute attribute);
// Stands for the slot that beats the character's attribute.
constexpr int STRONGER_SLOT_CODE = 102;
// Stands for the slot that the skill's owner holds. Few skills know it.
constexpr int OWNERS_SLOT_CODE = 103;
// Whether one of the codes means the slot, or the one that the character holds.
bool listsSlot(const std::vector<int>& codes, Slot slot, Attribute attribute);
bool holdsOneOf(const Actor& actor, const std::vector<int>& codes);
// The code of a slot.
int codeOf(Slot slot);
// 1, 0 or -1: how a slot suits an attribute.
int slotResult(Slot slot, Attribute attribute);

// The same for all slots of a character, as passive skills leave it: a good slot, a bad one or
// neither.
void workOutSlotResults(Battle& battle);
int slotResult(const Actor& actor);

// What its slot makes of a character's hits: with the state that gives slots another worth, or by
// what they are worth of their own.
float slotFactor(const BattleField& field, const Actor& actor, bool isOwn = false);
// A slot that is about to be given to a character, after captains and states have changed it, or
// the states alone. With "keeps" those that must stay are left alone.
Slot convertedByStates(Battle& battle, const Actor& actor, Slot slot, bool keeps);
Slot convertSlot(Battle& battle, const Actor& actor, Slot slot, bool keeps, Outcome& outcome);
// Whether a state keeps such slots from coming to a character by redraws and changes.
bool isBarred(const BattleField& field, const Actor& actor, Slot slot);
// Special ones that changes leave alone unless they may change any.
bool isFixed(Slot slot);
// A blank one while no slots may come.
Slot allowedSlot(const Battle& battle, Slot slot);

// Draws a slot for who has none. Whether it was drawn, not given for want of any.
bool drawSlot(Battle& battle, Actor& actor, Outcome& outcome, bool isRedraw = false,
              Slot otherwise = Slot::Blank);
// For all allies at the beginning of a turn, and after a continue.
void drawSlots(Battle& battle, Outcome& outcome);
void redrawSlots(Battle& battle, Outcome& outcome);
// An attack lets go of its slot, unless it must stay; a new one that comes before the character is
// back in its place is not used up.
void releaseSlot(Actor& actor);
// Who holds nothing at all draws a slot with the next turn, whether he has attacked or not.
void releaseBlankSlots(Battle& battle);
void useSlot(Actor& actor);
// The slot with which it has struck; one that stays is still there.
Slot usedSlot(const Actor& actor);
// The slot it has, or had until it was used.
Slot latestSlot(const Actor& actor);
// Gives a character a slot, which stays until an attack uses it.
void setSlot(Actor& actor, Slot slot, Outcome& outcome);

}  // namespace Quest
