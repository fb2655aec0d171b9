#pragma once

#include <cstdint>
#include <optional>
#include <string>

// What a screen tells of a skill, of whatever kind.
class SkillInfo {
public:
    int id = 1;
    int effectId = 0;  // of support skills
    int maxLevel = 1;
    int currentLevel = 1;
    std::string name;
    std::string subName;
    std::string description;
    std::string sub1Description;  // of further stages; those without a text don't exist
    std::string sub2Description;
    int turn = 0;  // until it can be used
    int sub1Turn = 0;
    int sub2Turn = 0;
    int limitBreakTurnPlus = 0;
    int limitBreakTurnPlusMax = 0;
    int skillType = 0;  // of member skills
    std::string frameOutTo;
    std::string effectDescription;
    std::string effectDescriptionDetail;
    std::string conditionDescription;
    int chargeIntervalTime = 0;  // in the arena
    int limit = 0;

    // Shortens the turns that the master data give to those at a level. "turnPlus" comes from limit
    // breaks.
    void setLevel(int level, int turnPlus);

    // Read from the master data; nothing for an unknown skill, or without that level.
    static std::optional<SkillInfo> ability(int id);
    static std::optional<SkillInfo> leaderSkill(int id);
    static std::optional<SkillInfo> memberSkill(int id);
    static std::optional<SkillInfo> potentialSkill(int id, int level);
    static std::optional<SkillInfo> changeSkill(int id);
    static std::optional<SkillInfo> supportSkill(int id, int level);
    static std::optional<SkillInfo> exceedTrademarkSkill(int id);
    static std::optional<SkillInfo> exceedCharacterTypeSkill(int id);
    static std::optional<SkillInfo> extraExceedSkill(int64_t id);
    static std::optional<SkillInfo> versusSkill(int64_t id);
    static std::optional<SkillInfo> piratesActiveSkill(int64_t id, int level);
    static std::optional<SkillInfo> piratesPassiveSkill(int64_t id, int level);
    static std::optional<SkillInfo> piratesAbility(int64_t id);
    static std::optional<SkillInfo> piratesGpAbility(int64_t id, int level);
    // The same from the id that a skill has at one level, as the arena's data give it.
    static std::optional<SkillInfo> piratesActiveSkillOfEffect(int64_t effectId);
    static std::optional<SkillInfo> piratesPassiveSkillOfEffect(int64_t effectId);
    static std::optional<SkillInfo> piratesGpAbilityOfEffect(int64_t effectId);

private:
    struct Turns {
        int turn = 0;
        int sub1 = 0;
        int sub2 = 0;
    } m_fullTurns;
};
