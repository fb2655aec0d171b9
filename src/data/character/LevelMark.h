#pragma once

#include "data/character/LevelLimitBreak.h"

// What stands for a character's level: the number, or a sign at the highest one. Who has begun to
// go beyond it shows the number again until the last step.
enum class LevelMark { Number, Highest, BeyondHighest };

inline LevelMark getLevelMark(const CharacterDataLite& character) {
    if (character.level < std::max(character.maxLevel, 1)) {
        return LevelMark::Number;
    }
    if (!canApplyLevelLimitBreak(character) || character.levelLimitBreakStep < 1) {
        return LevelMark::Highest;
    }
    return isLevelLimitBreakMax(character) ? LevelMark::BeyondHighest : LevelMark::Number;
}
