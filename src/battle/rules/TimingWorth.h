#pragma once

#include <array>

#include "battle/data/Codes.h"

namespace Quest {

// Quests name sets of timings by these codes: early, good, great and perfect taps, and what can be
// made of them.
constexpr bool accepts(int code, Timing timing) {
    constexpr std::array kMasks{2, 4, 8, 32, 6, 14, 46, 12, 44, 40};
    return code >= 0 && code < static_cast<int>(kMasks.size()) &&
           (kMasks[code] >> static_cast<int>(timing) & 1) != 0;
}

// What comes on top of a hit does so for these.
constexpr bool isWellTimed(Timing timing) {
    return timing == Timing::Good || timing == Timing::Great || timing == Timing::Perfect ||
           timing == Timing::HungryPerfect || timing == Timing::ToyPerfect;
}

// Whoever strikes: some can't be tapped, and others strike several times.
constexpr bool isPerfect(Timing timing) {
    return timing == Timing::Perfect || timing >= Timing::HungryPerfect;
}

// What a tap adds to the chain, before captains raise it.
constexpr float chainGain(Timing timing) {
    switch (timing) {
    case Timing::Great: return 0.1f;
    case Timing::Perfect:
    case Timing::ToyPerfect: return 0.3f;
    default: return 0;
    }
}

}  // namespace Quest
