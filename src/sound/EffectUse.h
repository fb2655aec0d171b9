#pragma once

#include "kits/audio/Mixer.h"

// How an effect plays.
struct EffectUse {
    float volume = 1;
    bool isLooping = false;
    // Also while the same one still plays.
    bool mayOverlap = false;
    // Whose volume of the player's holds.
    kits::Mixer::Kind kind = kits::Mixer::Effects;
};
