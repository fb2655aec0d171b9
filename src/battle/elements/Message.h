#pragma once

#include "engine/Geometry.h"

namespace Quest {

// What a finger or the back key has done.
struct Message {
    enum class Kind { Began, Moved, Ended, Cancelled, BackKey };
    // The finger of whoever taps for the player.
    static constexpr int AUTO_PLAY = -1;

    Kind kind = Kind::Began;
    engine::Point position;
    // Whoever was pressed by one finger ignores the others.
    int finger = 0;
};

}  // namespace Quest
