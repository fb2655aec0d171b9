#pragma once

#include <cstdint>

#include "engine/Color.h"

namespace engine {
class Node;
}

// Opacity and colour are a node's own; these hand them to whole trees. Only the first changes the
// node itself.
namespace UtilityForKorvel {

void setAllOpacity(engine::Node* node, uint8_t opacity);
void setOpacityRecursive(engine::Node* node, uint8_t opacity);
void setColorRecursive(engine::Node* node, const engine::Color3& color);
// Darkens below 1 and brightens above.
void multiplicationColorRecursive(engine::Node* node, float factor);

}  // namespace UtilityForKorvel
