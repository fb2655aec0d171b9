#pragma once

#include <cstdint>

#include "battle/data/Codes.h"
#include "battle/rules/ValueStep.h"
#include "data/deck/Penetration.h"

namespace Quest {

struct Battle;

// What the skills of members, potential skills and those of supporters make of a number.
int64_t withMembers(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);
int64_t withPotentials(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);
int64_t withSupporters(const Battle& battle, ValueStep step, int64_t value, const Purpose& purpose);

// How much more the party's attacks do beyond a trillion.
Penetration getPenetration(const Battle& battle);
// What a well timed tap of the character heals by potential skills.
int64_t healingByTap(const Battle& battle, const Actor& tapped, Timing timing, Outcome& outcome);

}  // namespace Quest
