#pragma once

#include <string>

#include "data/character/CharacterDataDetail.h"

// What screens tell of a character's skills in the arena besides their own texts.

// The stronger form of the active skill: it can be used once that skill is at its highest level.
enum class SuperSkill { None, Waiting, Usable };
SuperSkill getSuperSkill(const CharacterDataLite& character);

// What the character does by itself, one thing after the other; in short, or in whole sentences.
// Rich texts, both empty for a character that does nothing.
std::string getRoutineText(const CharacterDataDetail& character, bool isDetailed);
std::string getTargetText(const CharacterDataDetail& character);

// What harm the character resists: by itself, and by its limit break for the arena.
struct ArenaResistances {
    std::string own;
    std::string granted;
    bool isReleased = false;

    bool isEmpty() const { return own.empty() && granted.empty(); }
    // In one line, without what isn't released yet.
    std::string getLine() const;
};
ArenaResistances getArenaResistances(const CharacterDataLite& character);
