#pragma once

#include <cstdint>

// What framework operations answer: 0 for success, a negative code for a failure. Archives, split
// files and envelopes have families of their own beside these.
constexpr int32_t LT_SUCCESS = 0;
constexpr int32_t LT_FAILURE = static_cast<int32_t>(0x80000000);
constexpr int32_t LT_MEMORY_EXHAUSTED = static_cast<int32_t>(0x80000001);
