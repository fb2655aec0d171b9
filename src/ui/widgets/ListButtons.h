#pragma once

#include <vector>

namespace engine {
class MenuItem;
}
class RZMenu;

// Buttons in a list: the finger that moves on one scrolls, and taps nothing.
RZMenu* packageListButtons(const std::vector<engine::MenuItem*>& items, int touchPriority);
