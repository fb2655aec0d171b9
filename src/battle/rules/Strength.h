#pragma once

#include <cstdint>

namespace Quest {

class Actor;
struct Battle;
struct Tap;

// What a character is worth now, with all that passive skills, the ship and the quest add.
int64_t attackOf(const Battle& battle, const Actor& actor);
int64_t recoveryOf(const Battle& battle, const Actor& actor);
int64_t mostHealthOf(const Battle& battle, const Actor& ally);
// The same with the states in force: the attack of a hit after such taps, and how much a character
// heals.
int64_t strikingPower(const Battle& battle, const Actor& actor, const Tap* tap = nullptr);
int64_t healingOf(const Battle& battle, const Actor& actor);
// Damage of an ally's skill with all that raises it.
int64_t skillDamageOf(const Battle& battle, const Actor& user, int64_t damage);

}  // namespace Quest
