#pragma once

#include "db/master/MstEventQuestRelation.h"

// Which quests belong to an event.
class MstEventQuestRelationModel : public masterdb3::MstEventQuestRelation {
public:
    using MstEventQuestRelation::MstEventQuestRelation;

    // -1 for none.
    static int getEventIdByQuestId(int questId);
};
