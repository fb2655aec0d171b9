#include "db/models/master/event/MstEventQuestRelationModel.h"

#include "db/models/MasterTable.h"

int MstEventQuestRelationModel::getEventIdByQuestId(int questId) {
    static MasterTable<MstEventQuestRelation, int> table(&MstEventQuestRelation::questId, QuestId);
    const MstEventQuestRelation* const relation = table.first(questId);
    return relation ? relation->eventId.value() : -1;
}
