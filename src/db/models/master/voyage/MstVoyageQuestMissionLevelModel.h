#pragma once

#include <vector>

#include "db/master/MstVoyageQuestMissionLevel.h"

// The levels of missions that a voyage quest has.
class MstVoyageQuestMissionLevelModel : public masterdb9::MstVoyageQuestMissionLevel {
public:
    using MstVoyageQuestMissionLevel::MstVoyageQuestMissionLevel;

    // The lowest first.
    static std::vector<MstVoyageQuestMissionLevelModel> getVoyageQuestMissionLevelModels(
        int questId);
    static int getMissionLevelCount(int questId);
    // How many of them a player has cleared who has got up to a level.
    static int getClearedMissionLevelCount(int questId, int level);
};
