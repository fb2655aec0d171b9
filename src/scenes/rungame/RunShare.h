#pragma once

#include <string>

#include "data/rungame/Run.h"
#include "engine/Geometry.h"

namespace engine {
class Node;
}

// The last three digits of a combo as pictures, centred on a place.
void addRunCombo(engine::Node& parent, int combo, const engine::Point& place, float step,
                 float scale);
// Opens the phone's sheet with words about the run and a picture of its result. Without a code for
// an invitation the link leads to the game's own page.
void shareRun(const RunResult& result, const std::string& invitation);
