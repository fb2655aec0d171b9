#pragma once

#include <string>

#include "engine/Geometry.h"
#include "ui/label/NumberFont.h"

namespace engine {
class Node;
}

// How values that rise and fall look.
namespace arenafight {

// A change of this value harms whom it concerns; a higher chance to miss does.
bool isLossOf(int raise, int value);
// Empty for what has no picture.
std::string raisePicture(int raise, int value);
std::string raiseChipPicture(int raise, int value);
// In the steps in which descriptions count.
int raiseLevel(int raise, int value);
// Its small picture, under its level.
void addRaise(engine::Node& parent, int raise, int level, const engine::Point& place,
              const NumberFont& font);

}  // namespace arenafight
