#pragma once

#include <string>

#include "engine/Node.h"

namespace arenafight {

// A character's picture through a mask, raised within it. An empty node without the mask.
engine::Node* createFace(const std::string& mask, int characterId, float scale, float rise);

}  // namespace arenafight
