/*
 * Finds out what a character can evolve into and which of the player's units would be spent, says
 * what stands in the way, and has the server do it. getEvolutionPatterns joins recipes with their
 * material rows and fills each place with a unit from findUnits; the finished pattern then feeds
 * the state, the cost and the request. Both public execute functions share one path: the reply
 * updates the characters first, then the gifts, and after that the changed arena crews are fetched
 * before the caller hears of success.
 */
#include "data/growth/Evolution.h"

#include <map>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/character/CharacterGrowth.h"
#include "data/character/HomeCharacters.h"
#include "data/deck/ArenaDecks.h"
#include "data/errand/GiftCall.h"
#include "data/errand/Gifts.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstEvolutionMaterial.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/user/UserCharacterDictionaryModel.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

using MaterialRow = masterdb2::MstEvolutionMaterial;
using DetailPointer = std::shared_ptr<const CharacterDataDetail>;
using namespace rizud::alt_json;

namespace {

// An entry for each unit, those first that the player misses least.
std::vector<DetailPointer> findUnits(int characterId, uint64_t evolvingId) {
    std::vector<DetailPointer> owned;
    for (const auto& row :
         findRows<korveldb::UserCharacter>(korveldb::UserCharacter::CharacterId == characterId)
             .all()) {
        // Rows from which no character can be made are left out.
        if (DetailPointer character = CharacterDataFactory::createCharacterData(row)) {
            owned.push_back(std::move(character));
        }
    }
    // The keys compare from left to right, and false sorts before true: someone in no deck comes
    // before anyone in a deck, however high his level. The ids of those at home are read once for
    // the whole sort.
    std::ranges::stable_sort(owned, {}, [atHome = getHomeCharacterIds()](const auto& character) {
        return std::tuple(character->countInDecks(), atHome.contains(character->userCharacterId),
                          character->isFavorite(), character->abilityLevel,
                          character->getTotalPlus(), character->getActiveOptionSkills().size(),
                          character->level, character->currentExperience,
                          character->limitBreakSequence, character->effectPencilStep,
                          character->coopSkillLevel, character->reinforceCount,
                          character->getLastGotTimestamp());
    });
    std::vector<DetailPointer> units;
    for (const DetailPointer& character : owned) {
        // A stack gives one entry per unit, all sharing one pointer. The evolving character takes
        // one off his own stack: a quantity of 3 leaves 2, a quantity of 1 leaves none. The max
        // below keeps a negative number from turning into a huge count in insert.
        const int others = character->quantity - (character->userCharacterId == evolvingId);
        units.insert(units.end(), std::max(others, 0), character);
    }
    return units;
}

PlusValues sumOfPlus(const EvolutionPattern& pattern) {
    PlusValues sum;
    // Places are added one by one, so a stack that stands in two places counts twice. Negative
    // plus values are taken as 0 and can't lower the sum, and empty places are passed over.
    for (const EvolutionPattern::Material& material : pattern.materials) {
        if (material.character) {
            sum.stamina += std::max(material.character->healthPlus, 0);
            sum.attack += std::max(material.character->attackDamagePlus, 0);
            sum.healing += std::max(material.character->restorationPlus, 0);
        }
    }
    return sum;
}

// The crews go on with what the forms have become; -1 for one that doesn't evolve.
std::vector<int> evolvedFormsOf(const CharacterDataDetail& base) {
    // One entry per child, in the order of childCharacters; the -1 keeps the later entries at
    // their places. The first recipe speaks for a form that has several. Without versus children
    // the list is empty.
    std::vector<int> evolved;
    if (base.hasVersusChildCharacters) {
        for (const CharacterDataDetail& form : base.childCharacters) {
            const auto recipes = MstEvolutionModel::getRecipes(form.characterId);
            evolved.push_back(recipes.empty() ? -1 : recipes.front().afterCharacterId.value());
        }
    }
    return evolved;
}

// A new player's evolution was prepared by the server; it must know of it.
ASYNC_RESULT judgeInTutorial(const RZHttpError& error) {
    // Only this status has a meaning of its own in the tutorial; other errors are judged as in a
    // usual evolution.
    return error.getStatusCode() == HTTP_STATUS_GONE ? ASYNC_RESULT_DATABASE_BROKEN
                                                     : judgeNews(error);
}

void execute(const char* path, bool isInTutorial, const CharacterDataDetail& base,
             const EvolutionPattern& pattern, RZHttpAgent& agent, const GiftsCallback& done) {
    // The ids follow the recipe's places, and an id repeats when several units of one stack are
    // spent.
    std::vector<uint64_t> spent;
    for (const EvolutionPattern::Material& material : pattern.materials) {
        if (material.character) {
            spent.push_back(material.character->userCharacterId);
        }
    }
    const std::string body = jsonObject({
        {"master_user_character_id", base.userCharacterId},
        JsonMember::json("slave_user_character_ids", writeIds(spent)),
        {"evolution_recipe_id", pattern.recipeId},
    });
    // Shared between the two callbacks below: read fills them, end uses them later. Captured by
    // value, each callback would have its own copy, and end would see none of what read wrote.
    const auto bonuses = std::make_shared<std::vector<QuestResult::Bonus>>();
    const auto arenaCrews = std::make_shared<std::vector<int>>();
    // The ids and evolved forms are worked out now and captured by value, because base and pattern
    // are only references and the reply is about a character that has changed by then.
    const auto read = [spent, evolved = evolvedFormsOf(base), bonuses,
                       arenaCrews](const JsonTree& reply) {
        const ServerObject json(reply);
        CharacterDataManager::apply({spent, {json.member("user_character")}, evolved});
        *bonuses = takeGifts(reply);
        const auto positions = readIds(json.member("user_pirates_deck_positions"));
        arenaCrews->assign(positions.begin(), positions.end());
        return ASYNC_RESULT_SUCCESS;
    };
    // In the tutorial the GONE status is left to the callback, which lets judgeInTutorial turn it
    // into ASYNC_RESULT_DATABASE_BROKEN. Outside it the same status takes the terminating way.
    const ServerCall call{
        .path = path,
        .body = body,
        .isOnce = true,
        .statusHandling = {{HTTP_STATUS_GONE, isInTutorial ? HTTPERROR_HANDLING_CALLBACK
                                                           : HTTPERROR_HANDLING_TERMINATE}},
        .checksWebStoreSession = true,
        .judge = isInTutorial ? judgeInTutorial : judgeNews};
    // The server takes whoever is too dear now out of crews of the arena.
    const auto end = [done, bonuses, arenaCrews](RZHttpAgent& same, ASYNC_RESULT result) {
        // After a failure no arena crews are fetched; the caller gets the result as it is.
        if (result != ASYNC_RESULT_SUCCESS) {
            done(same, result, *bonuses);
            return;
        }
        // The result of this second request is dropped on purpose of the order: the evolution is
        // already done by then, so the caller is told of success even if the crews couldn't be
        // fetched.
        ArenaDecks::getInstance().fetchChanged(*arenaCrews, same,
                                               [done, bonuses](RZHttpAgent& agent, ASYNC_RESULT) {
                                                   done(agent, ASYNC_RESULT_SUCCESS, *bonuses);
                                               });
    };
    // Must come before the request starts, as the reply leads on to fetchChanged.
    ArenaDecks::getInstance().beginChange();
    callServerForGifts(agent, call, read, end);
}

}  // namespace

bool EvolutionPattern::hasPlus() const {
    // Places without a unit count as having no plus, so this can be asked while materials are
    // lacking.
    return std::ranges::any_of(materials, [](const Material& material) {
        return material.character && material.character->getTotalPlus() > 0;
    });
}

bool EvolutionPattern::hasTeamSkill() const {
    return std::ranges::any_of(materials, [](const Material& material) {
        return material.character && !material.character->getActiveOptionSkills().empty();
    });
}

std::vector<EvolutionPattern> getEvolutionPatterns(int characterId, uint64_t userCharacterId) {
    // Within a recipe the ids keep the order of SortNo, and an id that is needed twice stands
    // there twice.
    std::map<int, std::vector<int>> materials;  // by the recipe's number
    for (const MaterialRow& row :
         findRows<MaterialRow>(MaterialRow::BeforeCharacterId == characterId)
             .orderBy(MaterialRow::SortNo)
             .all()) {
        materials[row.seqNo].push_back(row.materialCharacterId);
    }
    const DetailPointer before =
        CharacterDataFactory::createCharacterDataFromMasterData(characterId);
    std::vector<EvolutionPattern> patterns;
    for (const auto& recipe : MstEvolutionModel::getRecipes(characterId)) {
        const DetailPointer after =
            CharacterDataFactory::createCharacterDataFromMasterData(recipe.afterCharacterId);
        // Checking for the number here also means that the lookup by operator[] below finds a
        // filled list and never adds an empty one.
        if (!after || !materials.contains(recipe.seqNo)) {
            continue;
        }
        EvolutionPattern& pattern = patterns.emplace_back();
        pattern.seqNo = recipe.seqNo;
        pattern.recipeId = recipe.recipeId;
        pattern.price = recipe.price;
        pattern.evolutionType = recipe.recipeType;
        pattern.beforeCharacter = before;
        pattern.afterCharacter = after;
        // The pool is made anew for each recipe, since the patterns are alternatives: one unit may
        // be offered in several patterns, but is used up within each.
        std::map<int, std::vector<DetailPointer>> units;
        for (const int id : materials[recipe.seqNo]) {
            auto [found, isNew] = units.try_emplace(id);
            if (isNew) {
                // Loaded once per id and recipe, then turned round so that pop_back hands out the
                // unit missed least. If an id is needed twice and only one unit is free, the first
                // place gets it and the second stays null.
                found->second = findUnits(id, userCharacterId);
                std::ranges::reverse(found->second);
            }
            EvolutionPattern::Material& material = pattern.materials.emplace_back();
            material.characterId = id;
            material.showIcon = UserCharacterDictionaryModel::IsExistsByCharacterId(id);
            if (!found->second.empty()) {
                material.character = std::move(found->second.back());
                found->second.pop_back();
            }
        }
    }
    std::ranges::stable_sort(patterns, {}, &EvolutionPattern::seqNo);
    return patterns;
}

EVOLUTION_STATE getEvolutionState(const EvolutionPattern& pattern, const CharacterDataLite& base) {
    // Places are checked in order and the first hindrance is returned: a favorite in the first
    // place is reported even if the second is empty. Materials come before money, and money before
    // the level, so EVOLUTION_LEVEL_TOO_LOW means that all else is fine.
    for (const EvolutionPattern::Material& material : pattern.materials) {
        if (!material.character) {
            return EVOLUTION_LACKS_MATERIAL;
        }
        if (material.character->isFavorite()) {
            return EVOLUTION_MATERIAL_IS_FAVORITE;
        }
        if (material.character->isInDeck()) {
            return EVOLUTION_MATERIAL_IS_IN_DECK;
        }
        if (material.character->getIsHomeCharacter()) {
            return EVOLUTION_MATERIAL_IS_AT_HOME;
        }
    }
    // Having exactly the cost is enough.
    if (UserDataManager::getInstance().createUserData().getCoin() <
        getEvolutionCost(pattern, base)) {
        return EVOLUTION_LACKS_MONEY;
    }
    return isReachLevelRequireEvolution(base) ? EVOLUTION_POSSIBLE : EVOLUTION_LEVEL_TOO_LOW;
}

int64_t getEvolutionCost(const EvolutionPattern& pattern, const CharacterDataLite& base) {
    // Empty places add no plus, so the cost can be asked before all materials are there; it then
    // covers only those present.
    return pattern.price + getPlusCost(base, sumOfPlus(pattern));
}

bool canEvolution(int characterId, int evolutionType) {
    // A usual evolution doesn't depend on the time. Any other type must also pass
    // CanSpecialEvolution for the present moment.
    return MstEvolutionModel::checkEvolutionable(characterId, {}).hasMaterials &&
           MstEvolutionModel::checkEvolutionType(characterId) == evolutionType &&
           (evolutionType == MstEvolutionModel::EVOLUTION_TYPE_NOMAL ||
            MstEvolutionModel::CanSpecialEvolution(characterId, Clock::wallSeconds()));
}

bool isCompleteEvolutionMaterial(int characterId, int evolutionType) {
    // The type is checked first, so holding the materials doesn't help a character that can't
    // evolve in this way.
    return canEvolution(characterId, evolutionType) &&
           MstEvolutionModel::checkEvolutionable(characterId).isHoldingMaterials;
}

void executeEvolution(const CharacterDataDetail& base, const EvolutionPattern& pattern,
                      RZHttpAgent& agent, GiftsCallback done) {
    execute("/compositions/evolution_execute.json", false, base, pattern, agent, done);
}

void executeTutorialEvolution(const CharacterDataDetail& base, const EvolutionPattern& pattern,
                              RZHttpAgent& agent, GiftsCallback done) {
    // Differs from the usual evolution in the path and in how the GONE status is treated; the body
    // and the handling of the reply are the same.
    execute("/tutorial_compositions/evolution_execute.json", true, base, pattern, agent, done);
}
