#pragma once

#include "kits/audio/Mixer.h"

// How an effect plays.
struct EffectUse {
    float volume = 1;
    bool isLooping = false;
    // Also while the same one still plays.
    bool mayOverlap = false;
    // Which of the player's volume settings counts.
    kits::Mixer::Kind kind = kits::Mixer::Effects;
};
