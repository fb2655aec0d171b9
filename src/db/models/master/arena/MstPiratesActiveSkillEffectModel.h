/*
 * Reads the effects of a skill, for one level or for all of them.
 */
#pragma once

#include "db/master/MstPiratesActiveSkillEffect.h"
#include "db/models/Rows.h"

// What an active skill of the arena does at each level.
class MstPiratesActiveSkillEffectModel : public masterdb2::MstPiratesActiveSkillEffect {
public:
    using MstPiratesActiveSkillEffect::MstPiratesActiveSkillEffect;

    static std::optional<MstPiratesActiveSkillEffectModel> getModel(int64_t skillId, int level) {
        // A level that the skill doesn't have gives an empty result, not the nearest level.
        return findRows<MstPiratesActiveSkillEffectModel>(PiratesActiveSkillId == skillId &&
                                                          Level == level)
            .first();
    }
    // Level by level.
    static std::vector<MstPiratesActiveSkillEffectModel> getModels(int64_t skillId) {
        // Sorted by level, but the index is the level only if the rows start at 0 without gaps.
        return findRows<MstPiratesActiveSkillEffectModel>(PiratesActiveSkillId == skillId)
            .orderBy(Level)
            .all();
    }
};
