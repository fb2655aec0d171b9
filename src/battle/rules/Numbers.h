#pragma once

#include <cstdint>

namespace Quest {

// Every number of a battle is worked out in these ways. What is left over is cut off after each
// step, so the order of the steps counts.

// Both stay within 64 bits, whatever they are given.
int64_t scaled(int64_t value, double factor);
int64_t sumOf(int64_t a, int64_t b);
// Damage less a share and an amount; something always remains of it.
int64_t cut(int64_t damage, double share, int64_t amount = 0);
// The same, but a whole share leaves nothing.
int64_t evaded(int64_t damage, double share);

}  // namespace Quest
