#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/Node.h"

// A frame that grows with its content. Without a file there is only the margin around it.
struct NewsGround {
    std::string file;
    engine::Rect center;     // the part of the picture that is stretched
    engine::Size more = {};  // how much larger it is than the content
};
engine::Node* putOn(engine::Node* content, const NewsGround& ground);

// A row of stars, with a plus behind them if the character has one.
engine::Node* createStars(int rarity, bool hasPlus = false);

// Introduces a character to the readers of a news page.
struct CharacterCard {
    int64_t characterId = 0;
    const char* ribbon = nullptr;  // a picture over the card
    bool isSecret = false;         // only his shadow is seen
    bool hasIcon = false;          // beside the figure, with a line below; not for a secret
    float width = 250;
    float pageWidth = 310;  // from whose edge the icon's place is counted
    NewsGround ground{"mapbattle_info_chara_bg.png", {1, 1, 7, 6}};
    // The button for all about him; there is none for a secret.
    std::function<void()> tapped;
    int touchPriority = 0;

    // The card on its ground; null when the master data lack the character.
    engine::Node* create() const;
};
