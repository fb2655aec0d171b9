#pragma once

#include "data/ship/ShipData.h"

namespace engine {
class Node;
}

// How far the next help of the modifications is, and that one costs nothing.
namespace ShipModHelp {

// From its left end on; null for a ship without help.
engine::Node* createGauge(const ShipData& ship);
// Null when there is nothing to tell. "showsHelp" is for where the ship is modified.
engine::Node* createBubble(const ShipData& ship, bool isFree, bool showsHelp);

}  // namespace ShipModHelp
