#pragma once

#include "db/master/MstCoopQuest.h"
#include "db/models/Rows.h"

// What quests are like when two players fight them together.
class MstCoopQuestModel : public masterdb8::MstCoopQuest {
public:
    using MstCoopQuest::MstCoopQuest;

    double getRewardGreatFeastStone() const { return rewardGreatFeastStone; }
    // 0 for other quests.
    static int getTrailSelectLevel(int questId) {
        return findRows<MstCoopQuest>(QuestId == questId).first(&MstCoopQuest::trailBossLevel, 0);
    }
};
