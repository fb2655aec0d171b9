#pragma once

#include <cstdint>
#include <vector>

#include "battle/data/Codes.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

class Actor;

// One tap, as it was judged.
struct Tap {
    WeakPointer<Actor> attacker;
    WeakPointer<Actor> target;
    Timing timing = Timing::None;
    int chainCount = 0;
    float chainValue = 1.0f;
    // Of all taps of the chain so far.
    std::vector<Timing> tapResults;
    std::vector<Attribute> tapAttributes;
    int meatStreak = 0;
    bool isOverkill = false;
};

}  // namespace Quest
