#pragma once

#include "battle/data/StateKind.h"

namespace engine {
class Node;
}

namespace Quest {

// The icon of a state, with the turns that it lasts; 0 leaves them out.
engine::Node* createStatePicture(StateKind state, int turns);

}  // namespace Quest
