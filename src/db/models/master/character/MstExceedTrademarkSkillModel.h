#pragma once

#include "db/master/MstExceedTrademarkSkill.h"
#include "db/models/Rows.h"

// The exceed skills that go by a character's attribute.
class MstExceedTrademarkSkillModel : public masterdb::MstExceedTrademarkSkill {
public:
    using MstExceedTrademarkSkill::MstExceedTrademarkSkill;

    // Both are empty for an id of 0, which stands for no skill.
    static std::string getConditionDescription(int skillId) {
        return findRows<MstExceedTrademarkSkill>(ServerId == skillId)
            .first(&MstExceedTrademarkSkill::conditionDescription, "");
    }
    static std::string getEffectDescription(int skillId) {
        return findRows<MstExceedTrademarkSkill>(ServerId == skillId)
            .first(&MstExceedTrademarkSkill::effectDescription, "");
    }
};
