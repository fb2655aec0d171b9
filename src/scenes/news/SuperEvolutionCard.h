#pragma once

#include <functional>

namespace engine {
class Node;
}

// Introduces a character who can be reached by super evolution. He fills the card; the plate over
// his lower half tells what he can do and who he was. "tapped" opens all about him. Null when the
// master data lack him.
engine::Node* createSuperEvolutionCard(int characterId, std::function<void()> tapped,
                                       int touchPriority);
