#pragma once

#include <cstdint>

#include "battle/actors/TapTurn.h"

namespace Quest {

struct Battle;
struct Outcome;

// One hit of an attack.
struct Hit {
    const Actor& attacker;
    const Actor& target;
    const Tap& tap;
    int index = 0;
    int count = 1;
};

// What the hit takes off its target.
int64_t damageOf(Battle& battle, const Hit& hit, Outcome& outcome);

// Health falls and grows at once. That of an ally is the party's.
void hurt(Battle& battle, Actor& target, int64_t damage);
void heal(Battle& battle, Actor& target, int64_t amount);
void healParty(Battle& battle, int64_t amount);

}  // namespace Quest
