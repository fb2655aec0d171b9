#pragma once

namespace engine {
class Node;
}

namespace Quest {

struct Battle;

// The pages of the menu, as high as what they tell.
engine::Node* createCaptainsPage(const Battle& battle, float width);
engine::Node* createCooperationsPage(Battle& battle, float width);

}  // namespace Quest
