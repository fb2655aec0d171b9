#pragma once

namespace engine {
class Node;
}

namespace Quest {

struct Battle;

// The pages of the menu, as high as what they tell.
engine::Node* createCaptainsPage(const Battle& battle, float width);
// Whether anybody has a super cooperation that others of the crew can join.
bool hasCooperations(const Battle& battle);
engine::Node* createCooperationsPage(Battle& battle, float width);

}  // namespace Quest
