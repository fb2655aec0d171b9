/*
 * Finds the cost of the limit break behind an ability, turning the ability's id into a limit break
 * id before searching the recipes.
 */
#pragma once

#include "db/master/MstPiratesLimitBreakRecipe.h"
#include "db/models/Rows.h"
#include "db/models/master/arena/MstPiratesLimitBreakAbilityModel.h"

// What limit breaks for the arena cost.
class MstPiratesLimitBreakRecipeModel : public masterdb2::MstPiratesLimitBreakRecipe {
public:
    using MstPiratesLimitBreakRecipe::MstPiratesLimitBreakRecipe;

    static std::optional<MstPiratesLimitBreakRecipeModel> loadByPiratesLimitBreakAbilityId(
        int64_t abilityId) {
        // The recipes are matched by PiratesLimitBreakId, not by their own ServerId, and the first
        // match is taken.
        return findRows<MstPiratesLimitBreakRecipeModel>(
                   PiratesLimitBreakId ==
                   MstPiratesLimitBreakAbilityModel::getPiratesLimitBreakId(abilityId))
            .first();
    }
};
