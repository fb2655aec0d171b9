#pragma once

#include <array>
#include <optional>
#include <string>

#include "data/character/CharacterDataLite.h"

enum TEAM_SKILL_TYPE : int {
    TEAM_SKILL_NONE = 0,
    TEAM_SKILL_DAMAGE_CUT = 1,
    TEAM_SKILL_SHORTER_TURNS = 2,
    TEAM_SKILL_RESIST_BIND = 3,
    TEAM_SKILL_RESIST_CAPTAIN_BIND = 4,
    TEAM_SKILL_AUTO_HEAL = 5,
    TEAM_SKILL_MORE_HEALING = 6,
    TEAM_SKILL_SLOT_RATE = 7,
    TEAM_SKILL_RESIST_POISON = 8,
    TEAM_SKILL_RESIST_MAP_DAMAGE = 9,
    TEAM_SKILL_GUTS = 10,
};

// What the team skills of a crew do together: the points of all members add up, and the sum reaches
// a level.
class TeamSkills {
public:
    static constexpr int TYPES = TEAM_SKILL_GUTS + 1;

    struct Level {
        int level = 0;
        int requiredPlus = 0;
        std::string description;
        double effect = 0;  // 0 also for one that can't be read
    };
    // From the lowest on.
    static std::vector<Level> getLevels(int type);
    // Nothing while the points reach none.
    static std::optional<Level> getLevel(int type, int plus);

    void add(const CharacterDataLite& member);
    // For a battle that goes on after a break.
    void setSkillPlus(int type, int plus);

    // -1 for a type that there is not.
    int getSkillPlus(int type) const;
    int getSkillLevel(int type) const;
    double getEffect(int type) const;
    // How long a bound skill stays so.
    int getBindTurnAfterResist(int turns) const;
    int getLSBindTurnAfterResist(int turns) const;

private:
    static bool isType(int type) { return type >= 0 && type < TYPES; }

    std::array<int, TYPES> m_plus{};
};
