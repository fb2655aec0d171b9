#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "db/master/MstSupportSkill.h"

// The skills by which characters make certain others stronger.
class MstSupportSkillModel : public masterdb::MstSupportSkill {
public:
    using MstSupportSkill::MstSupportSkill;

    // A type of condition with its value. Attributes and types of characters are a bit each, from
    // the lowest.
    using Target = std::pair<int, int>;

    // An unknown skill has no targets, no text and the level 0.
    static std::vector<Target> getSupportTarget(int skillId);
    std::vector<Target> getSupportTarget() const;
    static std::string getSupportTargetDescription(int skillId);
    static int getSupportSkillMaxLevel(int skillId);
    // The tags in its conditions; those of the second type only when the first has none.
    static std::vector<int64_t> getCharacterTagSupportTargets(int skillId);
    static std::vector<MstSupportSkillModel> getAllModels();
};
