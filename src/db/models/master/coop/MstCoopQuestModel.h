#pragma once

#include "db/master/MstCoopQuest.h"
#include "db/models/Rows.h"

// What quests are like when two players fight them together.
class MstCoopQuestModel : public masterdb8::MstCoopQuest {
public:
    using MstCoopQuest::MstCoopQuest;
    enum Category { MAIN = 1, EVENT = 2 };

    double getRewardGreatFeastStone() const { return rewardGreatFeastStone; }
    static bool isOfEvent(int questId) {
        return findRows<MstCoopQuest>(QuestId == questId).first(&MstCoopQuest::category, 0) ==
               EVENT;
    }
    // 0 for other quests.
    static int getTrailSelectLevel(int questId) {
        return findRows<MstCoopQuest>(QuestId == questId).first(&MstCoopQuest::trailBossLevel, 0);
    }
};
