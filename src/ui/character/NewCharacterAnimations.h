#pragma once

#include <string>

#include "data/character/CharacterDataDetail.h"

// What a gacha wants for one of its characters; empty names stand for the usual ones.
struct CharacterAppearance {
    std::string animation;
    std::string sign;
    std::string voicePlay;
    std::string cutInPicture;
    std::string cutInVoice;
};

// A character that the player has just got.
struct NewCharacterShow {
    enum class Mode { NewCharacter, Evolution, SuperEvolution };

    const CharacterDataDetail& character;
    Mode mode = Mode::NewCharacter;
    // Before a super evolution; else null.
    const CharacterDataDetail* before = nullptr;
    CharacterAppearance appearance = {};
    // One of ten.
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
