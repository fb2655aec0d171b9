#pragma once

#include <vector>

#include "battle/actors/Orders.h"
#include "battle/data/StateKinds.h"

namespace Quest {

class Actor;
struct Battle;
struct CharacterRecord;
struct Outcome;

// Changed by a skill, a captain's action or hunger.
bool isTransformed(const Actor& actor);

// Makes a character what its state says it is now: itself, another form, the other one of two
// characters, or somebody's toy. Its health stays.
void takeForm(Battle& battle, Actor& actor, Outcome& outcome,
              orders::ChangeSign sign = orders::ChangeSign::Usual);

// An exceed skill that waits to be used has to become ready anew.
void askExceedAnew(Actor& actor);

// A resumed battle keeps what it has become, but not how it looks and sounds.
void restoreForm(Battle& battle, Actor& actor);
// What the server tells of the form that it has now; null where it tells nothing.
const CharacterRecord* recordInForce(const Battle& battle, const Actor& actor);

// All others that a character of several is or can be.
std::vector<const CharacterRecord*> otherPersonsOf(const Battle& battle, const Actor& ally);

// The strength that a versus skill lets out, as long as the skill runs down.
void takeVersusForm(Battle& battle, Actor& actor, Outcome& outcome);

// One of two characters in one place gives way to the other, until he comes back.
void swapCharacter(Battle& battle, Actor& actor, Outcome& outcome);

// A turn has passed for all who have changed; those whose time is up are themselves again.
void countDownForms(Battle& battle, Outcome& outcome);
void countDownToys(Battle& battle, Outcome& outcome);
// A state has ended that a form was bound to.
void endFormsOf(Battle& battle, StateKind state, Outcome& outcome);
// The party begins anew, as itself; nothing comes of the forms that end.
void endForms(Battle& battle, Outcome& outcome);

}  // namespace Quest
