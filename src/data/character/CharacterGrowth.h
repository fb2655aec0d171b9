#pragma once

#include <vector>

#include "data/character/CharacterDataLite.h"

// Which skills of a character can still be raised, and by what.

bool isAbilityMaxLevel(const CharacterDataLite& character);

// Skills that the master data lack end at level 5.
int getPotentialSkillMaxLevel(int skillId);
int getSupportSkillMaxLevel(int skillId);
bool isPotentialSkillLevelMax(const PotentialSkill& skill);
bool isSupportSkillLevelMax(const SupportSkill& skill);

// The third slot opens at a time of its own.
int getOpenPotentialSkillCount(const CharacterDataLite& character);
// Whether none that the character has got can be raised any more.
bool isPotentialSkillsLevelMax(const CharacterDataLite& character);
// Whether the character has all that ordinary limit breaks give, at the highest levels.
bool isPotentialSkillsCompleteWithoutExtension(const CharacterDataLite& character);
bool isSupportSkillsLevelMax(const CharacterDataLite& character);
// Levels that are still missing.
int getMissingPotentialSkillLevels(const CharacterDataLite& character);
int getMissingSupportSkillLevels(const CharacterDataLite& character);

// Whether any can be raised, also of those that come only with its final form, if that is given.
bool potentialSkillLvUpEnable(const CharacterDataLite& character,
                              const CharacterDataLite* finalForm = nullptr);
bool supportSkillLvUpEnable(const CharacterDataLite& character,
                            const CharacterDataLite* finalForm = nullptr);
bool hasPotentialGroupId(const CharacterDataLite& character, int groupId);

// Whether the character has the level that the first step of its limit breaks needs.
bool isOverLimitBreakRequiredLevel(const CharacterDataLite& character);
bool canLimitBreakExtension(const CharacterDataLite& character);
int getLimitBreakMaxSequence(const CharacterDataLite& character);

bool canUseEffectPencil(const CharacterDataLite& character);

// An icon of a potential skill.
struct PotentialIconStatus {
    int skillId = 0;
    int level = 0;
    bool isLocked = false;
};
std::vector<PotentialIconStatus> getPotentialIcons(const CharacterDataLite& character,
                                                   const CharacterDataLite* finalForm = nullptr);

// The figures that materials add for good.
struct PlusValues {
    int stamina = 0;
    int attack = 0;
    int healing = 0;

    int total() const { return stamina + attack + healing; }
    bool operator==(const PlusValues&) const = default;
};
PlusValues getPlusValues(const CharacterDataLite& character);
// What a character has after taking in "added", up to the player's highest ones.
PlusValues getPlusValuesAfter(const CharacterDataLite& base, const PlusValues& added);
// What that costs in coins, besides the price of the growth itself.
int64_t getPlusCost(const CharacterDataLite& base, const PlusValues& added);
