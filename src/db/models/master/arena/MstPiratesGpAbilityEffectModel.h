/*
 * Finds what a grand-party skill does, either as the one row for a skill and a level or as the
 * skill's whole list of rows.
 */
#pragma once

#include "db/master/MstPiratesGpAbilityEffect.h"
#include "db/models/Rows.h"

// What a skill of the grand party does at each level.
class MstPiratesGpAbilityEffectModel : public masterdb2::MstPiratesGpAbilityEffect {
public:
    using MstPiratesGpAbilityEffect::MstPiratesGpAbilityEffect;

    // Both the skill and the level have to match; without such a row the result is empty.
    static std::optional<MstPiratesGpAbilityEffectModel> getModel(int64_t skillId, int level) {
        return findRows<MstPiratesGpAbilityEffectModel>(PiratesGpAbilityId == skillId &&
                                                        Level == level)
            .first();
    }
    // Level by level.
    static std::vector<MstPiratesGpAbilityEffectModel> getModels(int64_t skillId) {
        return findRows<MstPiratesGpAbilityEffectModel>(PiratesGpAbilityId == skillId)
            .orderBy(Level)
            .all();
    }
};
