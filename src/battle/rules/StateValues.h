#pragma once

#include <cstdint>

#include "battle/data/Codes.h"
#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
struct AbnormalState;
struct Battle;
struct BattleField;
struct Tap;

// What the states in force make of a character's numbers.

int64_t withStatesBaseAttack(const BattleField& field, const Actor& actor, int64_t attack);
// First all that is added and taken off, later all that multiplies. States against attacks with a
// low or high chain count from the tap on, or when they are asked for.
int64_t withStatesAttackAdded(const Battle& battle, const Actor& actor, int64_t attack);
int64_t withStatesAttackMultiplied(const Battle& battle, const Actor& actor, int64_t attack,
                                   bool countsChain = false);
// Whether one of these two takes something off the attack as the chain is now.
bool isWeakenedByChain(const Battle& battle, const Actor& actor, StateKind state);
int64_t withStatesHealingAdded(const BattleField& field, const Actor& actor, int64_t healing);
int64_t withStatesHealingMultiplied(const BattleField& field, const Actor& actor, int64_t healing);
int64_t withStatesHealingDown(const BattleField& field, const Actor& actor, int64_t healing);

// What a good slot counts more, and a bad one.
float stateSlotInfluence(const BattleField& field, const Actor& actor);
// A slot's own factor in place of the usual one; below 0 without one.
float stateSlotFactor(const BattleField& field, const Actor& actor, Slot slot, int result);
float stateAttributeInfluence(const BattleField& field, const Actor& actor);
// What the types and attribute of an attacker are worth against enemies that resist them.
double typeResistance(const BattleField& field, const Actor& attacker);
// By how much more the attacker hurts who is weak to his type; 1 when nobody is.
float weakTypeFactor(const BattleField& field, const Actor& attacker, const Actor& target);
bool hitsWeakType(const BattleField& field, const Actor& attacker, const Actor& target);

// What a state is worth that comes on top of another of its kind: at least 1.
double doubledCoefficient(const AbnormalState& state, double coefficient);
// What skills and stored damage add to a hit of a well timed attack.
int64_t stateExtraDamage(const BattleField& field, const Actor& attacker, int hitIndex,
                         int hitCount, float attributeFactor);
// The damage with the strength that was stored for last taps, which is used up by that.
int64_t withStoredLastTap(Battle& battle, const Actor& attacker, int64_t damage);

// The chain as it counts for a hit, and as it begins.
float chainValue(const Battle& battle, float chain);
float chainStart(const BattleField& field, float chain);
// How much more recovery slots heal, by how many were tapped in a row.
float meatFactor(const BattleField& field, int meatStreak);

}  // namespace Quest
