#include "db/models/master/voyage/MstVoyageQuestMissionLevelModel.h"

#include "db/models/MasterTable.h"

using Model = MstVoyageQuestMissionLevelModel;

static std::span<const Model> levelsOf(int questId) {
    static MasterTable<Model, int64_t> table(&Model::questId, Model::QuestId);
    return table.of(questId);
}

std::vector<Model> Model::getVoyageQuestMissionLevelModels(int questId) {
    const std::span<const Model> levels = levelsOf(questId);
    return {levels.begin(), levels.end()};
}

int Model::getMissionLevelCount(int questId) {
    return static_cast<int>(levelsOf(questId).size());
}

int Model::getClearedMissionLevelCount(int questId, int level) {
    return static_cast<int>(std::ranges::count_if(
        levelsOf(questId), [&](const Model& row) { return row.level <= level; }));
}
