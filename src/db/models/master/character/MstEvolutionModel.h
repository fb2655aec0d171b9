#pragma once

#include <map>
#include <set>
#include <vector>

#include "db/master/MstEvolution.h"
#include "db/models/MasterTable.h"

// What characters can be turned into. A way opens in the second after its start.
class MstEvolutionModel : public masterdb2::MstEvolution {
public:
    using MstEvolution::MstEvolution;

    static constexpr int EVOLUTION_TYPE_NOMAL = 0;
    static constexpr int EVOLUTION_TYPE_SUPER = 1;
    static constexpr int EVOLUTION_TYPE_DEGENERATION = 2;

    struct Evolutionable {
        bool hasMaterials = false;        // the character needs some, so it can evolve at all
        bool isHoldingMaterials = false;  // the player has all of one recipe
    };

    static Evolutionable checkEvolutionable(int characterId);
    // For a list, from how many the player has of each character.
    static Evolutionable checkEvolutionable(int characterId, const std::map<int, int>& heldCounts);

    // All recipes of a character, also those that aren't open yet.
    static KeyedRows<MstEvolutionModel> getRecipes(int characterId);
    // One of the types above; -1 when the character has no recipe.
    static int checkEvolutionType(int characterId);
    static bool CanSpecialEvolution(int characterId, int64_t now);
    // The character that super-evolves into this one; 0 for none.
    static int getBeforeCharacterId(int characterId);
    static bool isMaxEvolutionedCharacter(int characterId, int64_t now);
    static std::set<int> getCanSuperEvolutionCharaIds(int64_t now);
    static std::vector<MstEvolutionModel> getAllModels();

private:
    bool isOpen(int64_t now) const;
};
