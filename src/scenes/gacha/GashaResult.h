#pragma once

#include <functional>

#include "data/gacha/Drawn.h"

namespace engine {
class Node;
}

// All characters of a draw at a glance, behind the question whether to draw again. A long touch
// tells more of one.
namespace GashaResult {

using Touched = std::function<void(const CharacterDataDetail& character)>;
engine::Node* create(const Drawn& drawn, const Touched& touched);

}  // namespace GashaResult
