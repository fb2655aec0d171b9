/*
 * Looks up quests by area, by id or by colosseum boss.
 */
#include "db/models/master/quest/MstQuestModel.h"

#include "db/models/Rows.h"

// Counts disabled quests too, so it can exceed the size of getQuestModels for the same area.
int MstQuestModel::getQuestCountInArea(int areaId) {
    return findRows<MstQuest>(AreaId == areaId).count();
}

// Finds a quest even when it is disabled.
std::optional<MstQuestModel> MstQuestModel::getQuestModel(int questId) {
    return findRows<MstQuestModel>(QuestId == questId).first();
}

std::vector<MstQuestModel> MstQuestModel::getQuestModels(int areaId) {
    return findRows<MstQuestModel>(AreaId == areaId && Enable == 1).all();
}

std::map<int64_t, std::vector<int64_t>> MstQuestModel::getBossQuestIds(
    const std::vector<int64_t>& colosseumGroupBossIds) {
    std::map<int64_t, std::vector<int64_t>> questIds;
    for (const MstQuest& quest :
         findRows<MstQuest>(ColosseumGroupBossId.in(colosseumGroupBossIds) && Enable == 1).all()) {
        // The first quest of a boss creates its list; later ones are added to it.
        questIds[quest.colosseumGroupBossId].push_back(quest.questId);
    }
    return questIds;
}
