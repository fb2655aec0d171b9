#pragma once

#include <string>

#include "battle/actors/HitFrames.h"

namespace Quest {

class Actor;

// When the character's attack strikes, from the marks of an animation that shows nothing. Without
// them it strikes once. The strikes of a rush have marks of their own: "_start", "_rush",
// "_finish".
HitFrames readHitMarks(const Actor& actor, const std::string& strike = {});

}  // namespace Quest
