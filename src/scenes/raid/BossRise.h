#pragma once

#include <functional>

#include "scenes/raid/RaidEntries.h"

namespace engine {
class Node;
}

// A boss who was beaten comes back one level higher: his plate shows first the old one, then the
// new one. Null where there is nothing to show; else it calls when it is over, and its owner
// removes it.
engine::Node* createBossRise(const RaidCard& beaten, const RaidEntry& now, const RaidState& state,
                             std::function<void()> ended);
