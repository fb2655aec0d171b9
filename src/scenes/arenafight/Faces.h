#pragma once

#include <string>

#include "engine/Node.h"

namespace arenafight {

// A character's small picture through a mask, so far below its middle. An empty node without them.
engine::Node* createFace(const std::string& mask, int characterId, float scale, float drop);
// His large figure through a mask, with its middle at a place there. Null without one of them.
engine::Node* createFigure(const std::string& mask, int characterId, float scale,
                           const engine::Point& place);

}  // namespace arenafight
