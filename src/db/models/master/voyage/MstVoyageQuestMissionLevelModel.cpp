/*
 * Answers questions about the mission levels of a quest from one table keyed by quest id, which
 * the three methods share through levelsOf.
 */
#include "db/models/master/voyage/MstVoyageQuestMissionLevelModel.h"

#include "db/models/MasterTable.h"

using Model = MstVoyageQuestMissionLevelModel;

static KeyedRows<Model> levelsOf(int questId) {
    static MasterTable<Model, &Model::questId> table;
    return table.of(questId);
}

std::vector<Model> Model::getVoyageQuestMissionLevelModels(int questId) {
    const auto rows = levelsOf(questId);
    std::vector<Model> levels(rows.begin(), rows.end());
    std::ranges::stable_sort(levels, {}, [](const Model& row) { return row.level.value(); });
    return levels;
}

int Model::getMissionLevelCount(int questId) {
    return static_cast<int>(levelsOf(questId).size());
}

int Model::getClearedMissionLevelCount(int questId, int level) {
    // With rows for levels 1, 2 and 3 and a level of 2, the first two pass and the result is 2.
    return static_cast<int>(std::ranges::count_if(
        levelsOf(questId), [&](const Model& row) { return row.level <= level; }));
}
