#pragma once

#include <string>

namespace engine {
class AtlasLabel;
class Node;
}  // namespace engine

// The label that shows these digits, as pictures, in the node or below; null where nobody sees any.
const engine::AtlasLabel* findNumber(const engine::Node& node, const std::string& digits);
