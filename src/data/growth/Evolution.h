#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "data/character/CharacterDataDetail.h"
#include "data/errand/BonusParser.h"
#include "net/http/ServerCall.h"

// What a character can be turned into, and with what.
class EvolutionPattern {
public:
    struct Material {
        int characterId = -1;
        bool showIcon = false;  // the player once had one
        // Who would be spent; a stack can stand in several places. Null when the player lacks one.
        std::shared_ptr<const CharacterDataDetail> character;
    };

    int seqNo = -1;
    int recipeId = -1;
    int price = -1;
    int evolutionType = 0;  // as in MstEvolutionModel
    std::shared_ptr<const CharacterDataDetail> afterCharacter;
    std::shared_ptr<const CharacterDataDetail> beforeCharacter;
    std::vector<Material> materials;

    bool hasPlus() const;
    bool hasTeamSkill() const;
};

// Those whose result the master data know, in their order. Nobody is spent on himself.
std::vector<EvolutionPattern> getEvolutionPatterns(int characterId, uint64_t userCharacterId);

enum EVOLUTION_STATE {
    EVOLUTION_LACKS_MATERIAL = 0,
    EVOLUTION_MATERIAL_IS_FAVORITE = 1,
    EVOLUTION_MATERIAL_IS_IN_DECK = 2,
    EVOLUTION_LACKS_MONEY = 3,
    EVOLUTION_LEVEL_TOO_LOW = 4,
    EVOLUTION_MATERIAL_IS_AT_HOME = 5,
    EVOLUTION_POSSIBLE = 6,
};
EVOLUTION_STATE getEvolutionState(const EvolutionPattern& pattern, const CharacterDataLite& base);
// The recipe's price, and that of the plus values which the materials hand on.
int64_t getEvolutionCost(const EvolutionPattern& pattern, const CharacterDataLite& base);

// Whether a character evolves in a way at all, and whether the player has what that takes.
bool canEvolution(int characterId, int evolutionType);
bool isCompleteEvolutionMaterial(int characterId, int evolutionType);
inline bool isReachLevelRequireEvolution(const CharacterDataLite& character) {
    return character.level >= character.baseMaxLevel;
}

// Has the server do it. All materials must be there.
using GiftsCallback = std::function<void(RZHttpAgent& agent, ASYNC_RESULT result,
                                         const std::vector<QuestResult::Bonus>& gifts)>;
void executeEvolution(const CharacterDataDetail& base, const EvolutionPattern& pattern,
                      RZHttpAgent& agent, GiftsCallback done);
void executeTutorialEvolution(const CharacterDataDetail& base, const EvolutionPattern& pattern,
                              RZHttpAgent& agent, GiftsCallback done);
