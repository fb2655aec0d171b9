#pragma once

#include "db/master/MstVinclaBattleEventQuest.h"
#include "db/models/Rows.h"

// The quests of a raid.
class MstVinclaBattleEventQuestModel : public masterdb9::MstVinclaBattleEventQuest {
public:
    using MstVinclaBattleEventQuest::MstVinclaBattleEventQuest;

    // By the row's own id; -1 for none.
    static int getQuestId(int id) {
        return findRows<MstVinclaBattleEventQuest>(ServerId == id)
            .first(&MstVinclaBattleEventQuest::questId, -1);
    }
    static int getVinclaBattleEventId(int id) {
        return findRows<MstVinclaBattleEventQuest>(ServerId == id)
            .first(&MstVinclaBattleEventQuest::vinclaBattleEventId, -1);
    }
};
