#pragma once

#include <functional>

namespace engine {
class Node;
}

// Lets the player name a new alliance, and celebrates it. "formed" is called at the end of that.
engine::Node* createAllianceCreationPopup(const std::function<void()>& formed, int priority);
