/*
 * Finds the event of a quest through a static table keyed by quest id, which later calls reuse.
 */
#include "db/models/master/event/MstEventQuestRelationModel.h"

#include "db/models/MasterTable.h"

int MstEventQuestRelationModel::getEventIdByQuestId(int questId) {
    static MasterTable<MstEventQuestRelation, &MstEventQuestRelation::questId> table;
    const MstEventQuestRelation* const relation = table.first(questId);
    return relation ? relation->eventId.value() : -1;
}
