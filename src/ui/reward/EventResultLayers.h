#pragma once

#include <functional>

#include "data/start/EventResults.h"

namespace engine {
class Node;
}
class RZSceneBase;

// Tells over the whole screen how an event has ended. Null when there is nothing to be seen after
// all; else the layer goes by itself and then calls.
engine::Node* createEventResult(RZSceneBase& screen, const EventResult& result,
                                std::function<void()> done);
