#pragma once

#include "engine/Geometry.h"

namespace Quest {

class Actor;

// Where a character goes, and how long that takes.
struct Way {
    engine::Point to;
    float scale = 1;
    int ticks = 1;
    // It grows slowly at first and at last.
    bool growsSmoothly = false;
};

// At the character's own speed, or at a share of it.
Way wayTo(const Actor& actor, const engine::Point& to, float speed = 1);
// Where a character stands to strike its target.
engine::Point placeToStrike(const Actor& attacker, const Actor& target);
// Who strikes along with another keeps out of his way.
engine::Point placeToJoin(const Actor& attacker, const Actor& target);

}  // namespace Quest
