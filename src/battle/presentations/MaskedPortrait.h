#pragma once

#include "battle/presentations/CutInLook.h"

namespace Quest {

// A character behind one of the five slanting masks that cut-ins of several share.
CutInPicture maskedPortrait(const std::string& picture, int mask);

}  // namespace Quest
