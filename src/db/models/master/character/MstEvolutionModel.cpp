/*
 * Answers what a character can evolve into, when, and whether the player has the materials.
 * Recipes and materials sit in static tables by the id of the character before evolution; the
 * player's characters are queried on each check. Questions about time go through isOpen.
 */
#include "db/models/master/character/MstEvolutionModel.h"

#include "db/master/MstEvolutionMaterial.h"
#include "db/models/Rows.h"
#include "db/user/UserCharacter.h"

using korveldb::UserCharacter;
using Material = masterdb2::MstEvolutionMaterial;
using Model = MstEvolutionModel;

static auto& table() {
    static MasterTable<Model, &Model::beforeCharacterId> table;
    return table;
}

static KeyedRows<Material> materialsOf(int characterId) {
    static MasterTable<Material, &Material::beforeCharacterId> table;
    return table.of(characterId);
}

// The start itself is still closed: a recipe that starts at 100 opens at 101.
bool Model::isOpen(int64_t now) const {
    return startAt.value() < now;
}

Model::Evolutionable Model::checkEvolutionable(int characterId) {
    std::set<int> needed;
    for (const Material& material : materialsOf(characterId)) {
        needed.insert(material.materialCharacterId);
    }
    std::map<int, int> heldCounts;
    // Without materials there is nothing to count, so the query is left out.
    if (!needed.empty()) {
        for (const auto& held :
             findRows<UserCharacter>(UserCharacter::CharacterId.in(needed)).all()) {
            // Several rows of the same character add up.
            heldCounts[held.characterId] += held.quantity;
        }
    }
    return checkEvolutionable(characterId, heldCounts);
}

Model::Evolutionable Model::checkEvolutionable(int characterId,
                                               const std::map<int, int>& heldCounts) {
    // A material that is needed several times has a row for each.
    std::map<int, std::map<int, int>> recipes;
    for (const Material& material : materialsOf(characterId)) {
        // Rows with the same seqNo form one recipe. Materials 10, 10 and 20 become two of 10 and
        // one of 20, so holding one of 10 and five of 20 isn't enough.
        ++recipes[material.seqNo][material.materialCharacterId];
    }
    const auto isHeld = [&](const std::pair<const int, int>& needed) {
        const auto held = heldCounts.find(needed.first);
        return held != heldCounts.end() && held->second >= needed.second;
    };
    // One recipe has to be covered in full; parts of two don't add up. Without material rows both
    // flags are false.
    return {!recipes.empty(), std::ranges::any_of(recipes, [&](const auto& recipe) {
                return std::ranges::all_of(recipe.second, isHeld);
            })};
}

KeyedRows<Model> Model::getRecipes(int characterId) {
    return table().of(characterId);
}

int Model::checkEvolutionType(int characterId) {
    const Model* const recipe = table().first(characterId);
    return recipe ? recipe->recipeType.value() : -1;
}

// Only the first recipe is looked at, as in checkEvolutionType, so a special one behind a normal
// one doesn't count.
bool Model::CanSpecialEvolution(int characterId, int64_t now) {
    const Model* const recipe = table().first(characterId);
    return recipe && recipe->recipeType != EVOLUTION_TYPE_NOMAL && recipe->isOpen(now);
}

// Goes against the direction of table(), which is keyed by the character before, and so needs a
// query of its own.
int Model::getBeforeCharacterId(int characterId) {
    return findRows<MstEvolution>(AfterCharacterId == characterId &&
                                  RecipeType == EVOLUTION_TYPE_SUPER)
        .first(&MstEvolution::beforeCharacterId, 0);
}

// Degeneration isn't a way up, so a character with only that left is at its maximum. So is one
// without recipes or whose recipes haven't opened yet.
bool Model::isMaxEvolutionedCharacter(int characterId, int64_t now) {
    return std::ranges::none_of(table().of(characterId), [now](const Model& recipe) {
        return recipe.recipeType != EVOLUTION_TYPE_DEGENERATION && recipe.isOpen(now);
    });
}

std::set<int> Model::getCanSuperEvolutionCharaIds(int64_t now) {
    std::set<int> ids;
    for (const Model& recipe : table().all()) {
        if (recipe.recipeType == EVOLUTION_TYPE_SUPER && recipe.isOpen(now)) {
            ids.insert(recipe.beforeCharacterId);
        }
    }
    return ids;
}

std::vector<Model> Model::getAllModels() {
    return findRows<Model>().all();
}
