#pragma once

#include <cstdint>

#include "battle/data/Codes.h"
#include "battle/data/PassiveEffects.h"
#include "battle/data/StateKind.h"

// What the skills of the captains and of the ship do. Captains are asked by their places among the
// allies, the ship by a place of its own.
namespace Quest {

class Actor;
struct Battle;
struct Outcome;

constexpr int SHIP_PLACE = -1;

// Whether the captain's skill has something to say at that moment: one of its effects for it has
// its conditions met. The ship's doesn't while the ship is bound.
bool acts(const Battle& battle, int place, CaptainTrigger trigger);
// Whether any of them does.
bool anyActs(const Battle& battle, CaptainTrigger trigger);
// Whether one of its effects for that moment touches the character.
bool covers(const Battle& battle, int place, CaptainTrigger trigger, const Actor& actor);
// Whether the character's own captain's skill has an effect of the type at all.
bool has(const Battle& battle, const Actor& actor, CaptainEffect type);

// How far they strengthen good and bad attributes: 1 without one.
float attributeInfluence(const Battle& battle, const Actor& attacker, Outcome* outcome = nullptr);
// Every attribute is a good one for the attacker.
bool influencesAll(const Battle& battle, const Actor& attacker, Outcome* outcome = nullptr);
// By how much a well timed tap adds more to the chain, and what is added to the chain itself.
float chainRate(const Battle& battle, Outcome& outcome);
float chainAddition(const Battle& battle, const Actor& tapped, Outcome* outcome = nullptr);
// How much harder (above 0) or easier the character's taps are to time.
int64_t timingLevel(const Battle& battle, const Actor& actor);
// They have made a tap worse or better. Whichever captain's skill it was, the party's is marked.
void noteTimingLevel(const Battle& battle, bool isWorse, Outcome& outcome);
// How much more than a state allows can be done to an enemy.
double overLimitFactor(const Battle& battle);

// Their effects reach enemies who are immune to the state.
bool cancelsImmunity(const Battle& battle, StateKind state, Outcome* outcome = nullptr);
// How many turns a cure takes off a state for which it says so many.
int turnsCured(const Battle& battle, const Actor& user, StateKind state, int turns,
               Outcome* outcome);

// Reads the skills anew; see setUpPassives().
void setUpCaptains(Battle& battle);

}  // namespace Quest
