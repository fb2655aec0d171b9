#pragma once

#include <optional>
#include <vector>

#include "data/character/CharacterDataLite.h"
#include "data/character/SkillInfo.h"

// One character with all that its own screens, growth and fights need: the texts of its skills, its
// experience, and the members or forms that it consists of.
class CharacterDataDetail : public CharacterDataLite {
public:
    // What the character does by itself in the arena, and to whom.
    struct ZurovezEraroAIPattern {
        int64_t targetType = 0;
        std::vector<int64_t> behaviorIds;
    };
    // A potential skill that has a part of its own in a fight.
    struct SpecialPotentialSkill {
        int slot = -1;
        std::vector<SkillInfo> levels;  // from 1 on
    };

    std::string description;
    int sex = 2;  // 0 man, 1 woman
    int movementSpeed = 0;
    std::string voiceFileNames;  // for CharacterVoices
    std::string piratesReplaceFilePrefix;
    bool isHoldCharacter = true;  // false for those of other players
    bool skipInPotentialSummary = false;

    int startExperience = 0;
    int currentExperience = 0;
    int nowMaxExperience = 0;
    int limitExp = 0;  // raised by the level limit break
    std::string levelLimitBreakLimitExpsJson;
    int reinforceBasePrice = 0;
    int reinforceExperience = 0;
    int proficiency = 0;
    int maxProficiency = 0;
    int extensionMaxProficiency = 0;
    int healthLimitBreakPlus = 0;
    int attackDamageLimitBreakPlus = 0;
    int restorationLimitBreakPlus = 0;
    bool leaderSkillLimitBreakMax = false;

    std::optional<SkillInfo> leaderSkill;
    std::optional<SkillInfo> firstMemberSkill;
    std::optional<SkillInfo> secondMemberSkill;
    std::optional<SkillInfo> ability;
    std::optional<SkillInfo> changeSkill;
    std::optional<SkillInfo> superChangeSkill;
    std::optional<SkillInfo> leaderChangeSkill;
    std::optional<SkillInfo> exceedTrademarkSkill;
    std::optional<SkillInfo> exceedCharacterTypeSkill;
    std::optional<SkillInfo> extraExceedSkill;
    std::optional<SkillInfo> versusSkill;
    SpecialPotentialSkill lastTap;
    SpecialPotentialSkill superCooperation;
    SpecialPotentialSkill rushAttack;
    SpecialPotentialSkill superCooperationBoost;
    bool hasSuperCooperationAndLastTap = false;  // one skill in both slots, without texts

    int piratesActiveSkillMaxLevel = 0;
    int piratesPassiveSkillMaxLevel = 0;
    int piratesGpAbilityMaxLevel = 0;
    int piratesSkillLimitPoint = 0;  // the points with which all three are at their highest
    std::vector<ZurovezEraroAIPattern> zurovezEraroAIPatterns;

    // The members of a unit, or the forms of a versus character.
    std::vector<CharacterDataDetail> childCharacters;

    // Null without one.
    const CharacterDataDetail* getChildCharacterAt(int index) const;
    int getChildCharacterIndex(int characterId) const;  // -1 for none
    // The members have special skills of their own.
    bool hasTwinSkill() const;
    bool hasChangeCharacterSkillInChangeSkill() const {
        return hasChildCharacters && hasSuperChangeParent;
    }
    int getCoopAttribute() const;

    int getExperienceToNextLevel() const { return nowMaxExperience + 1; }
    // Within the current level; 0 at the highest one.
    int getNowExpFromNowLevelStart() const;
    int getNextExpFromNowLevelStart() const;
    int getNextExpFromNow() const;
    float getNowExpRateFromNowLevelStart() const;  // in percent; 100 at the highest level
    int getMaxProficiency() const;
    // The team skill that a secret book gives; 0 for anything else.
    int getFixTeamSkillId() const;

    // -1 without that skill.
    int getPotentialSkillId(const SpecialPotentialSkill& skill) const;
    // 0 while it is locked.
    int getPotentialSkillLevel(const SpecialPotentialSkill& skill) const;

    bool isZurovezEraroActiveSkillLevelMax() const;
    bool isZurovezEraroPassiveSkillLevelMax() const;
    bool isZurovezEraroGpAbilityLevelMax() const;
    bool isZurovezEraroSkillLevelMax() const;

    void setAbility(int id, int level, int turnPlus) override;
    // For characters that show empty panels in place of skills.
    void setDummySkills();
};
