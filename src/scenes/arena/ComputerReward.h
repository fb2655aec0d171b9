#pragma once

#include "data/arena/ArenaOpponents.h"

class RZNormalScene;
namespace engine {
class Node;
}
namespace rzlayout {
class Layout;
}

// What the first win against a computer opponent brings.
namespace ComputerReward {

// In its place on his card; nothing where there is none.
void addIcon(engine::Node& card, const ArenaOpponents::Computer& computer,
             const rzlayout::Layout& place);
// All of it, in a popup.
void show(RZNormalScene& screen, const ArenaOpponents::Computer& computer);

}  // namespace ComputerReward
