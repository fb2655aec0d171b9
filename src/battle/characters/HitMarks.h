#pragma once

#include "battle/actors/HitFrames.h"

namespace Quest {

class Actor;

// When the character's attack strikes, from the marks of an animation that shows nothing. Without
// them it strikes once.
HitFrames readHitMarks(const Actor& actor);

}  // namespace Quest
