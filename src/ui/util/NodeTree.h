#pragma once

#include <cstdint>

#include "engine/Color.h"
#include "engine/Geometry.h"

namespace engine {
class Node;
}

// Opacity and colour are a node's own; these hand them to nodes of any kind and to whole trees.
namespace UtilityForKorvel {

// Adds the child with its anchor at a place in the parent, and answers it.
engine::Node* addChildAt(engine::Node* parent, engine::Node* child, const engine::Point& place,
                         const engine::Point& anchor = {0.5f, 0.5f}, int tag = -1);

// The node alone, if it has one.
void setOpacity(engine::Node* node, uint8_t opacity);
// With all below it.
void setAllOpacity(engine::Node* node, uint8_t opacity);

// ---- all below the node, without itself ----
void setOpacityRecursive(engine::Node* node, uint8_t opacity);
void setColorRecursive(engine::Node* node, const engine::Color3& color);
// Darkens below 1 and brightens above.
void multiplicationColorRecursive(engine::Node* node, float factor);

}  // namespace UtilityForKorvel
