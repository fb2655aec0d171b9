#pragma once

#include <string>

#include "db/master/MstSupportSkillEffect.h"

// What support skills do at each level.
class MstSupportSkillEffectModel : public masterdb::MstSupportSkillEffect {
public:
    using MstSupportSkillEffect::MstSupportSkillEffect;

    static std::string getDescription(int skillId, int level);
};
