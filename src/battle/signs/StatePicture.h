#pragma once

#include "battle/data/StateKind.h"

namespace engine {
class Node;
}

namespace Quest {

struct AbnormalState;

// The icon of a state for menus and lists, which plays by itself, with the turns that it lasts; 0
// leaves them out.
engine::Node* createStatePicture(const AbnormalState& state, int turns);
// As it looks when it is about nobody in particular.
engine::Node* createStatePicture(StateKind state, int turns);
// The number at a state's icon, with its lower edge at the origin. Null when there is none to show.
engine::Node* createStateNumber(StateKind state, int number);

}  // namespace Quest
