#pragma once

#include "battle/data/StateKind.h"

namespace engine {
class Node;
}

namespace Quest {

// The icon of a state, with the turns that it lasts; 0 leaves them out.
engine::Node* createStatePicture(StateKind state, int turns);
// The turns alone; null while their picture is missing.
engine::Node* createTurnNumber(int turns);

}  // namespace Quest
