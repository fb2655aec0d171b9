#pragma once

#include <string>
#include <vector>

#include "engine/Geometry.h"

namespace Quest {

class Actor;
struct Battle;

// Shows the gesture that starts a special action, beside the chip of who can take it now.
struct ActionGuide {
    std::string file;
    // From the middle of the chip.
    engine::Point offset;
    // Frames in a tick.
    int speed = 1;
};
std::vector<ActionGuide> guidesOf(const Battle& battle, const Actor& actor);

}  // namespace Quest
