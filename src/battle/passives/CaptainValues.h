#pragma once

#include <cstdint>

#include "battle/rules/ValueStep.h"

namespace Quest {

struct Battle;
struct TeamStatus;

// What the skills of captains and ship make of a number, one after the other, the ship last.
int64_t withCaptains(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);
// What a captain in hiding adds to his hits, also while his skill is bound.
int64_t stealthDamage(const Battle& battle, const Purpose& purpose);
// What lies between a strength for the party's last health and one for all of it.
double strengthByHealth(const TeamStatus& status, double weakest, double strongest);

}  // namespace Quest
