/*
 * Reads the effects of an arena passive skill from their table, by skill and level for a single
 * row or by skill alone for the whole list.
 */
#pragma once

#include "db/master/MstPiratesPassiveSkillEffect.h"
#include "db/models/Rows.h"

// What a passive skill of the arena does at each level.
class MstPiratesPassiveSkillEffectModel : public masterdb2::MstPiratesPassiveSkillEffect {
public:
    using MstPiratesPassiveSkillEffect::MstPiratesPassiveSkillEffect;

    static std::optional<MstPiratesPassiveSkillEffectModel> getModel(int64_t skillId, int level) {
        return findRows<MstPiratesPassiveSkillEffectModel>(PiratesPassiveSkillId == skillId &&
                                                           Level == level)
            .first();
    }
    // Level by level.
    static std::vector<MstPiratesPassiveSkillEffectModel> getModels(int64_t skillId) {
        // An id without rows gives an empty list, not an error.
        return findRows<MstPiratesPassiveSkillEffectModel>(PiratesPassiveSkillId == skillId)
            .orderBy(Level)
            .all();
    }
};
