#pragma once

#include "data/character/CharacterDataDetail.h"

// Equal characters and certain materials take a character beyond its highest level, in steps. Each
// raises the level and may put stronger skills in place of its own.

// Skills that an ordinary limit break has put in place of the first ones; 0 for none.
struct LimitBreakSkills {
    int leaderSkillId = 0;
    int memberSkillId1 = 0;
    int memberSkillId2 = 0;
};

// What the step of a character puts in place of its skills; 0 where it changes nothing.
struct LevelLimitBreakSkills {
    int abilityId = 0;
    int leaderSkillId = 0;
    int leaderSkillIdAfterLimitBreak = 0;  // once limit breaks have given their best one
    std::array<int, 2> memberSkillIds{};
    int64_t piratesActiveSkillId = 0;
    int64_t piratesSuperActiveSkillId = 0;
    int64_t piratesPassiveSkillId = 0;
    int64_t piratesAbilityId = 0;
    int64_t piratesGpAbilityId = 0;
};
LevelLimitBreakSkills getLevelLimitBreakSkills(const CharacterDataLite& character);

// Brings a character, and all that it consists of, to the step that its compositions reach.
void applyLevelLimitBreak(CharacterDataLite& character, const LimitBreakSkills& skills = {});
void applyLevelLimitBreak(CharacterDataDetail& character, const LimitBreakSkills& skills = {});

// Shows it as it would be at the highest level after that many compositions.
void previewLevelLimitBreak(CharacterDataDetail& character, int compositionCount);
void previewHighestLevelLimitBreak(CharacterDataDetail& character);

// Only who can reach level 99 goes further.
inline bool canApplyLevelLimitBreak(const CharacterDataLite& character) {
    return character.baseMaxLevel >= 99;
}
bool canGrowthLevelLimitBreak(const CharacterDataLite& character);
bool isLevelLimitBreakMax(const CharacterDataLite& character);
