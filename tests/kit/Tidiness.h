#pragma once

#include <string>
#include <vector>

namespace engine {
class Node;
}

// What a player would frown at on a screen: texts that leave their popup, or lie over each other.
std::vector<std::string> untidyTexts(const engine::Node* root);
