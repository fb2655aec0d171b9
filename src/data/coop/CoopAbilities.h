#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "data/character/ShownCharacter.h"
#include "net/http/ServerCall.h"

// What a character can do for both players of a co-op quest: released once, then raised.
namespace CoopAbilities {

// What raises him, in the order in which it is shown.
enum Way { CAPTAIN_SKILL, SKILL, LUCK, HEALTH, ATTACK, RECOVERY, WAYS };

constexpr int MEDALS_FOR_EACH = 100;

// How far he can be raised now.
struct Range {
    int begin = 0;
    int greatest = 0;
    int stock = 0;  // of what it takes
};
Range getRange(const ShownCharacter& character, Way way);
// The character that stands for what a skill's levels take.
int getMaterialId(const ShownCharacter& character, Way way);

// The levels of the captain's skill, or of the skill, by how much was given in all.
std::vector<int> readLevels(const ShownCharacter& character, Way way);
struct Progress {
    int level = 0;
    int percent = 0;  // of the way to the next
    int remaining = 0;
    bool isHighest() const { return remaining == 0; }
};
Progress getProgress(const std::vector<int>& levels, int count);

// Only who has grown enough by himself gets higher figures.
bool isOpenForFigures(const CharacterDataDetail& whole);

// The highest level releases him for nothing.
bool isReleasedByLevel(const CharacterDataDetail& character);
int64_t getBookId(const ShownCharacter& character);

void release(const ShownCharacter& character, RZHttpAgent& agent, AsyncCallback done);
// The server has done it.
void noteReleased(uint64_t userCharacterId);
// By so much more than now, in units of Range.
using Increase = std::array<int, WAYS>;
void raise(const ShownCharacter& character, const Increase& increase, RZHttpAgent& agent,
           AsyncCallback done);

}  // namespace CoopAbilities
