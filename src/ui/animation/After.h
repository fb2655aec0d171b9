#pragma once

#include <functional>

namespace engine {
class Node;
}

// Calls after some seconds of the node's time; never when it has gone by then.
void after(engine::Node* node, float seconds, std::function<void()> then);
