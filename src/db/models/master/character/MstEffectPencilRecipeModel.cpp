/*
 * Tells from the recipes of a character how far its steps go and which recipe belongs to a step.
 */
#include "db/models/master/character/MstEffectPencilRecipeModel.h"

#include "db/models/MasterTable.h"

using Model = MstEffectPencilRecipeModel;

static KeyedRows<Model> recipesOf(int characterId) {
    static MasterTable<Model, &Model::characterId> table;
    return table.of(characterId);
}

int Model::getEffectPencilStepMax(int characterId, int64_t now) {
    int highest = 0;
    for (const Model& recipe : recipesOf(characterId)) {
        // A step counts from its start time on: of steps 1, 2 and 4, where 4 starts later, 2 is
        // the result.
        if (recipe.startAt.value() <= now) {
            highest = std::max(highest, recipe.step.value());
        }
    }
    return highest;
}

// Leaves the start time unchecked, so it also finds steps above getEffectPencilStepMax.
std::optional<Model> Model::getRecipeModel(int characterId, int step) {
    for (const Model& recipe : recipesOf(characterId)) {
        if (recipe.step == step) {
            return recipe;
        }
    }
    return std::nullopt;
}
