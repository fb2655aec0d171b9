#pragma once

#include <optional>

#include "db/master/MstEffectPencilRecipe.h"

// What it costs to draw a character's effects anew, step by step.
class MstEffectPencilRecipeModel : public masterdb2::MstEffectPencilRecipe {
public:
    using MstEffectPencilRecipe::MstEffectPencilRecipe;

    // The highest step that has started; 0 for none.
    static int getEffectPencilStepMax(int characterId, int64_t now);
    static std::optional<MstEffectPencilRecipeModel> getRecipeModel(int characterId, int step);
};
