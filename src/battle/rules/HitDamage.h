#pragma once

#include <cstdint>
#include <string>

namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct Tap;

// One hit of an attack.
struct Hit {
    Actor& attacker;
    Actor& target;
    const Tap& tap;
    int index = 0;
    int count = 1;
    // The part of a combined party's attack that is this member's.
    double share = 1.0;
    // The target, or the fortress before it, has taken that much from the same attack.
    int64_t damageBefore = 0;
    // It wears the attacker's locks down, if it is well timed and for his own target.
    bool wearsLocks = true;
    // It counts against a barrier that timed blows break.
    bool isTimed = true;
};
// What it takes off its target, and the number that is shown for it.
struct Dealt {
    int64_t damage = 0;
    int64_t shown = 0;
    // What a fortress has taken in its place.
    int64_t fended = 0;
    // The attacker goes through the target's barrier and leaves it whole.
    bool sparesBarrier = false;
    // It has counted as a timed blow.
    bool wasTimed = false;
};
// All of it, down to what parries, barriers, guts and limits leave.
Dealt dealtBy(Battle& battle, const Hit& hit, Outcome& outcome);

// What an enemy's marks, weaknesses and resistances make of a hit.
int64_t feltBy(const Battle& battle, const Actor& enemy, const Actor& attacker, int64_t damage);
// His hits go through the enemy's barrier, whether it suffers by them or not.
bool hitsPassBarrier(const Battle& battle, const Actor& enemy, const Actor& attacker);

// The hit itself, before all that protects the target in the end.
int64_t damageOf(Battle& battle, const Hit& hit, Outcome& outcome);
// The same as text, a line with each step and what it has made of the damage.
std::string explainDamage(Battle& battle, const Hit& hit);

}  // namespace Quest
