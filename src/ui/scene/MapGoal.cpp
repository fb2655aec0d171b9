/*
 * Turns an area and a quest into a goal for the map, sending some areas to the special island.
 */
#include "ui/scene/MapGoal.h"

#include "data/quest/QuestDataManager.h"
#include "db/models/master/event/MstEventModel.h"

MapGoal MapGoal::toQuest(int64_t areaId, int questId) {
    const bool isColosseum = MstAreaModel::isColosseumArea(areaId);
    // Area 0 goes to the special island with its quest kept; a colosseum goes there with quest -1.
    MapGoal goal{.areaId = static_cast<int>(
                     areaId <= 0 || isColosseum ? int64_t{MstAreaModel::SPECIAL_AREA_ID} : areaId),
                 .questId = isColosseum ? -1 : questId};
    const int event = QuestDataManager::getQuestInfo(goal.areaId, goal.questId).eventId;
    goal.isEventGroupOpen = MstEventModel::getEventGroupId(event) != -1;
    return goal;
}
