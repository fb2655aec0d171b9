#pragma once

#include <string>

#include "data/character/CharacterAppearance.h"
#include "data/character/CharacterDataDetail.h"

// A character that the player has just got.
struct NewCharacterShow {
    enum class Mode { NewCharacter, Evolution, SuperEvolution };

    const CharacterDataDetail& character;
    Mode mode = Mode::NewCharacter;
    // The character before a super evolution; else null.
    const CharacterDataDetail* before = nullptr;
    CharacterAppearance appearance = {};
    // Came with a draw of ten, so its film is short.
    bool isOfMany = false;
};

// The animations that show it. The effect pencil draws between two halves of one.
struct NewCharacterAnimations {
    std::string whole;
    std::string top;
    std::string under;
    std::string sign;  // of its grade; empty for common characters
    std::string voicePlay;
    bool hasCutIn = false;

    // A large picture fills the screen.
    static NewCharacterAnimations choose(const NewCharacterShow& show, bool isLarge);
};
