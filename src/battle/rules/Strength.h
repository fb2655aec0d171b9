#pragma once

#include <cstdint>

namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct Tap;

// What a character is worth now, with all that passive skills, the ship and the quest add. An
// outcome takes note of the skills; a mere question has none.
int64_t attackWithoutStates(const Battle& battle, const Actor& actor, Outcome* outcome = nullptr);
int64_t recoveryWithoutStates(const Battle& battle, const Actor& actor, Outcome* outcome = nullptr);
int64_t mostHealthOf(const Battle& battle, const Actor& ally, Outcome* outcome = nullptr);
// The same with the states in force and whatever else raises a hit or a healing of this moment. The
// chain weakens only who strikes just now, unless it counts for all.
int64_t attackWithStates(const Battle& battle, const Actor& actor, const Tap* tap = nullptr,
                         Outcome* outcome = nullptr, bool countsChain = false);
int64_t recoveryWithStates(const Battle& battle, const Actor& actor, Outcome* outcome = nullptr);
// Damage of an ally's skill with all that raises it.
int64_t skillDamageOf(const Battle& battle, const Actor& user, int64_t damage, Outcome& outcome);

}  // namespace Quest
