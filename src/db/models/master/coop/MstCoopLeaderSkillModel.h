#pragma once

#include <string>

#include "db/master/MstCoopLeaderSkill.h"

// The leader skills of co-op quests, by attribute and level.
class MstCoopLeaderSkillModel : public masterdb2::MstCoopLeaderSkill {
public:
    using MstCoopLeaderSkill::MstCoopLeaderSkill;

    static std::string loadCoopLeaderSkillDescription(int attributeId, int level);
    static std::string loadCoopLeaderSkillDescription(int leaderSkillId);
    // What the last level costs.
    static int loadCoopLeaderSkillMaxMaterialCount(int attributeId, bool isVersusCharacter);
};
