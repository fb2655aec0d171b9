#pragma once

#include <vector>

namespace engine {
class MenuItem;
class Node;
}  // namespace engine

// Buttons in a list: the finger that moves on one scrolls, and taps nothing.
engine::Node* packageListButtons(const std::vector<engine::MenuItem*>& items, int touchPriority);
