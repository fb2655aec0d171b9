#pragma once

#include <optional>
#include <string>

#include "db/master/MstCoopSkill.h"

// The skills of co-op quests, by arena style and level.
class MstCoopSkillModel : public masterdb2::MstCoopSkill {
public:
    using MstCoopSkill::MstCoopSkill;

    static std::optional<MstCoopSkillModel> createCoopSkill(int style, int level);
    static std::string loadCoopSkillDescription(int style, int level);
    static std::string loadCoopSkillDescription(int skillId);
    // What the last level costs.
    static int loadCoopSkillMaxMaterialCount(int style, bool isVersusCharacter);

    // The character that stands for the skill's book.
    static int getUseSkillBookId(bool isChoVantraCharacter, int attributeId) {
        return (isChoVantraCharacter ? 9204 : 9214) + attributeId;
    }
};
