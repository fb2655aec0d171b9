#pragma once

#include <string>

#include "db/master/MstPotentialSkillEffect.h"

// What potential skills do at each level. All texts are empty for an unknown level.
class MstPotentialSkillEffectModel : public masterdb2::MstPotentialSkillEffect {
public:
    using MstPotentialSkillEffect::MstPotentialSkillEffect;

    static std::string getDescription(int skillId, int level);
    static std::string getLastTapSkillEffectDescription(int skillId, int level);
    static std::string getLastTapSkillConditionDescription(int skillId, int level);
};
