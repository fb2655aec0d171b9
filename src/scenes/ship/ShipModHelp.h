#pragma once

#include "data/ship/ShipData.h"

namespace engine {
class Node;
}

// Signs on a ship: how near the next help for a modification is, and that one is free.
namespace ShipModHelp {

// Placed by its left end; null for a ship without help.
engine::Node* createGauge(const ShipData& ship);
// Null when there is nothing to tell. "showsHelp" is for where the ship is modified.
engine::Node* createBubble(const ShipData& ship, bool isFree, bool showsHelp);

}  // namespace ShipModHelp
