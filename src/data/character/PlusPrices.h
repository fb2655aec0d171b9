#pragma once

#include <cstdint>

// What plus values cost in coins, also at the stand-in server.

// Materials hand some on: for each that the character then has.
constexpr int64_t COINS_PER_PLUS = 1'000;
// The player gives some out of his stock: for each of these.
constexpr int64_t COINS_PER_STOCKED_PLUS = 10'000;
