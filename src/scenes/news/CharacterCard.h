#pragma once

#include <cstdint>
#include <functional>

namespace engine {
class Node;
}

// Introduces a character to the readers of a news page.
struct CharacterCard {
    int64_t characterId = 0;
    const char* ribbon = nullptr;  // a picture over the card
    bool isSecret = false;         // only his shadow is seen
    bool hasSkills = false;        // with whom he comes from, too
    // The button for all about him; there is none for a secret.
    std::function<void()> tapped;
    int touchPriority = 0;

    // Null when nobody knows him.
    engine::Node* create() const;
};
