// Opens a list of 5,000 different characters with all that it shows and filters of the master data;
// "timesRows" compares that with only reading the same tables, and is to stay below 2.

#include <benchmark/benchmark.h>

#include "bench/Seconds.h"
#include "data/character/CharacterDataFactory.h"
#include "db/master/MstAbility.h"
#include "db/master/MstChangeSkill.h"
#include "db/master/MstCharacterTagRelation.h"
#include "db/master/MstEvolutionMaterial.h"
#include "db/master/MstExceedCharacterTypeSkill.h"
#include "db/models/MasterTable.h"
#include "db/models/master/character/MstCharacterLevelLimitBreakModel.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstCharacterTagModel.h"
#include "db/models/master/character/MstEffectPencilRecipeModel.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/master/character/MstLevelLimitBreakModel.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "db/models/master/character/MstSupportSkillModel.h"
#include "db/models/user/OptionSkills.h"
#include "db/user/UserCharacter.h"
#include "framework/core/Clock.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"
#include "ui/character/CharacterSort.h"

namespace {

using korveldb::UserCharacter;

// The tables of the player and of the master data are filled with numbered rows, then a character
// list is opened from them. openCharacterList measures openList, which asks the models for each
// character's details, against readRows, which merely reads the tables. showCharacterList measures
// the way through CharacterDataFactory and then filters and sorts the result. Both need fillTables
// first, because openList expects a master row for each held character.
constexpr int kCharacters = 5000;

// A row for each number, in whose values "N" stands for it.
template <class T>
void fill(const std::string& columns, const std::string& values, int count = kCharacters) {
    // All rows go into one statement's text, as "(1, ...),(2, ...)", with a comma before each but
    // the first.
    std::string rows;
    for (int i = 1; i <= count; ++i) {
        rows += i > 1 ? ",(" : "(";
        for (const char c : values) {
            // Every capital N is replaced, also inside quotes and words: "N0" becomes 30 in row 3,
            // and '[N]' becomes '[3]'. So no value may hold an N meant as a letter.
            rows += c == 'N' ? std::to_string(i) : std::string(1, c);
        }
        rows += ")";
    }
    addRows<T>(columns, rows);
}

void fillTables() {
    fill<UserCharacter>(
        "serverId, characterId, quantity, levelLimitBreakCompositionCount, teamSkills",
        "N, N, 1, 50, '" + packOptionSkills({}) + "'");
    // Every character points to an ability, a change skill, a support skill and a potential skill
    // of its own number. Some of those tables are shorter: character 501 finds no change skill, so
    // misses are measured as well as hits.
    fill<MstCharacterModel>(
        "serverId, name, description, abilityId, changeSkillId, supportSkillId, "
        "exceedCharacterTypeSkillId, firstPotentialSkillId, matchingIdsJSON",
        "N, 'character N', 'sails the seas with number N', N, N, N, 1, N, '[N]'");
    fill<masterdb::MstAbility>("serverId, description, maxLevel", "N, 'hits number N', 9");
    fill<masterdb::MstExceedCharacterTypeSkill>("serverId", "N", 8);
    fill<masterdb9::MstChangeSkill>("serverId, description", "N, 'turns into number N'", 500);
    fill<MstSupportSkillModel>("serverId, targetJson, maxLevel",
                               R"(N, '[{"type":2,"character_ids":[N]}]', 5)", 1000);
    fill<MstCharacterTagModel>("serverId, name, priority", "N, 'tag N', N", 300);
    // Three tags for each character make 15,000 relations, the largest table here.
    for (const char* const tag : {"10", "20", "30"}) {
        fill<masterdb::MstCharacterTagRelation>("characterId, characterTagId",
                                                "N, " + std::string(tag));
    }
    // Only the first 2,500 can evolve, each into itself and with itself as the material, so the
    // other half takes the way without a row.
    fill<MstEvolutionModel>("beforeCharacterId, afterCharacterId, startAt", "N, N, 5", 2500);
    fill<masterdb2::MstEvolutionMaterial>("beforeCharacterId, seqNo, materialCharacterId",
                                          "N, 1, N", 2500);
    fill<MstCharacterLevelLimitBreakModel>("characterId, step, skillReplaceJson, startAt",
                                           "N, 1, '{}', 5", 1000);
    // Steps 1 to 5 at counts of 10 to 50. The held characters have 50, the count of the last step.
    // startAt 5 lies far before the present, so the rows have begun.
    fill<MstLevelLimitBreakModel>("step, compositionCount, startAt", "N, N0, 5", 5);
    fill<MstEffectPencilRecipeModel>("characterId, step, startAt", "N, 1, 5", 200);
    fill<MstPotentialSkillModel>("uniqueId, groupId, maxLevel", "N, 7, 5", 500);
}

// Reads the tables one after the other, in the order of the types, and makes an object of each
// row. DoNotOptimize keeps the compiler from dropping results that nobody uses.
template <class... Rows>
void readRows() {
    (benchmark::DoNotOptimize(litesql::select<Rows>().all()), ...);
}

// What the list knows of each character, whatever it is made into.
size_t openList() {
    const int64_t now = Clock::wallSeconds();
    const auto held = litesql::select<UserCharacter>().all();
    std::vector<int> ids;
    std::map<int, int> heldCounts;
    for (const UserCharacter& character : held) {
        ids.push_back(character.characterId);
        // Added up, since a player may hold one character in several rows. The evolution check
        // below gets these counts to look for materials.
        heldCounts[character.characterId] += character.quantity;
    }
    // One call for all ids instead of one for each character. Below, at() throws for an id without
    // a master row.
    const std::map<int, MstCharacterModel> characters = MstCharacterModel::getModels(ids);
    const auto maxStep = MstLevelLimitBreakModel::getMaxLevelLimitBreakModel(now);
    // The sum means nothing by itself; it uses each answer, so that no lookup can be left out.
    size_t found = 0;
    for (const UserCharacter& character : held) {
        const int id = character.characterId;
        const MstCharacterModel& master = characters.at(id);
        found += masterRow<masterdb::MstAbility>(master.abilityId) != nullptr;
        found += masterRow<masterdb9::MstChangeSkill>(master.changeSkillId) != nullptr;
        found += masterRow<masterdb::MstExceedCharacterTypeSkill>(
                     master.exceedCharacterTypeSkillId) != nullptr;
        found += MstSupportSkillModel::getSupportTarget(master.supportSkillId).size();
        found += MstCharacterTagModel::getCharacterTagIds(id).size();
        found += MstPotentialSkillModel::getPotentialSkillMaxLevel(master.firstPotentialSkillId);
        // The step is needed by the two lines after it, so the table must have one that fits the
        // count, as the 50 from fillTables does.
        const auto step = MstLevelLimitBreakModel::getLevelLimitBreakModelFromCount(
            character.levelLimitBreakCompositionCount, now);
        found +=
            MstCharacterLevelLimitBreakModel::getCharacterLevelLimitBreakModels(id, step->step, now)
                .size();
        found += step->step < maxStep->step;
        found += MstEvolutionModel::checkEvolutionable(id, heldCounts).isHoldingMaterials;
        found += MstEvolutionModel::CanSpecialEvolution(id, now);
        found += MstEffectPencilRecipeModel::getEffectPencilStepMax(id, now);
    }
    return found;
}

void openCharacterList(benchmark::State& state) {
    const PlayerDatabase player;
    const MasterDatabases master;
    fillTables();
    double whole = 0;
    double rows = 0;
    for (auto _ : state) {
        // Without this, later rounds would find the master data still in memory, and the list
        // would seem quicker than the plain reading it is compared with.
        MasterCache::emptyAll();
        whole += seconds([] { benchmark::DoNotOptimize(openList()); });
        // These types have to follow what openList reads: a table missing here makes the ratio too
        // high, one too many makes it too low.
        rows += seconds(readRows<UserCharacter, MstCharacterModel, masterdb::MstAbility,
                                 masterdb9::MstChangeSkill, masterdb::MstExceedCharacterTypeSkill,
                                 MstSupportSkillModel, masterdb::MstCharacterTagRelation,
                                 MstPotentialSkillModel, MstLevelLimitBreakModel,
                                 MstCharacterLevelLimitBreakModel, MstEvolutionModel,
                                 masterdb2::MstEvolutionMaterial, MstEffectPencilRecipeModel>);
    }
    // 90 ms for the list and 60 ms for the rows give 1.5. Both are sums over the same rounds, so
    // their number cancels out.
    state.counters["timesRows"] = whole / rows;
}
BENCHMARK(openCharacterList)->Unit(benchmark::kMillisecond)->MinTime(3);

// The list as screens have it: opened, then filtered and sorted whenever the player says so. Each
// is to take less than 100 ms.
void showCharacterList(benchmark::State& state) {
    const PlayerDatabase player;
    const MasterDatabases master;
    fillTables();
    SortFilterCondition condition;
    // Each name from fillTables begins with this word, so the filter has to compare all names, and
    // sorting still gets a long list.
    condition.nameFilter = "character";
    double opened = 0;
    for (auto _ : state) {
        LiteCharacterList characters;
        // Only the opening is timed apart. Filtering and sorting show in the benchmark's own time:
        // 200 ms for a round with 80 ms of opening leave 120 ms, or 40 for each of the three
        // orders.
        opened += seconds([&] {
            for (auto& character : CharacterDataFactory::bulkCreateLiteCharacterData(
                     litesql::select<UserCharacter>().all())) {
                characters.push_back(std::move(character));
            }
        });
        for (const int order : {SORT_ORDER_FAVORITE, SORT_ORDER_LEVEL, SORT_ORDER_SUPPORT}) {
            condition.sortOrder = order;
            benchmark::DoNotOptimize(filterAndSortCharacters(characters, condition));
        }
    }
    // opened is a sum of seconds over all rounds, hence the 1000 and the division.
    state.counters["openMilliseconds"] = 1000 * opened / static_cast<double>(state.iterations());
}
BENCHMARK(showCharacterList)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
