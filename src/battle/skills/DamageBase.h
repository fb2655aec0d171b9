#pragma once

#include <cstdint>

namespace Quest {

struct EffectRun;

// No blow and no healing is worth more, whatever the quest says.
constexpr int64_t kMostAmount = 999'999'999'999'999;

// What a damaging effect is worth before anything changes it: a share of the user's attack, a fixed
// amount, one by chance, or what the party has suffered, saved or waited for.
int64_t damageBase(EffectRun& run);

// How much of the party's health an effect leaves that costs health; at least 1.
int64_t healthToKeep(const EffectRun& run);

// From a "range" of two numbers, the second left out.
int64_t drawAmount(EffectRun& run);

}  // namespace Quest
