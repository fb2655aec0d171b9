#pragma once

#include <cstdint>

namespace Quest {

class Actor;
struct Battle;
struct Hit;

// What last taps, super cooperations and rushes add to a hit.
int64_t specialDamage(const Battle& battle, const Hit& hit);
// By how much a tap of a rush strikes harder, by the attacker's motion.
double rushFactor(const Battle& battle, const Actor& attacker);
// The chain after what they multiply and add.
float withSpecialChain(const Battle& battle, float chain);
// Taps of the running rush.
int rushTaps(const Battle& battle);
bool usedRushInTurn(const Battle& battle);

// Whether the character can hand over to the other one that it is.
bool mayChange(const Battle& battle, const Actor& actor);

// An ally who carries the character as a toy strikes along with it.
bool hasToys(const Battle& battle, const Actor& actor);

}  // namespace Quest
