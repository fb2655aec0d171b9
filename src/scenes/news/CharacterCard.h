#pragma once

#include <cstdint>
#include <functional>

#include "engine/Node.h"

// Introduces a character to the readers of a news page.
struct CharacterCard {
    int64_t characterId = 0;
    const char* ribbon = nullptr;  // a picture over the card
    bool isSecret = false;         // only his shadow is seen
    bool hasSkills = false;        // with whom he comes from, too
    bool hasIcon = false;          // beside the figure, with a line below; not for a secret
    // The button for all about him; there is none for a secret.
    std::function<void()> tapped;
    int touchPriority = 0;

    // On its ground; null when nobody knows him.
    engine::Node* create() const;
};

// Puts the content on a ground that grows with it.
engine::Node* putOn(engine::Node* content, const char* file, const engine::Rect& center,
                    const engine::Size& more);
