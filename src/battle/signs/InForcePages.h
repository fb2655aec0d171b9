#pragma once

namespace engine {
class Node;
}

namespace Quest {

struct Battle;

// The pages of the menu, as high as what they tell.
engine::Node* createCaptainsPage(const Battle& battle, float width);
// Whether the crew has the members for any; some can't be joined by anybody of it.
bool hasCooperations(const Battle& battle);
engine::Node* createCooperationsPage(Battle& battle, float width);

}  // namespace Quest
