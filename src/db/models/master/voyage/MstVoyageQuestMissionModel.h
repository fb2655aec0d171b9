/*
 * Fetches the missions of one level of one voyage quest. The level is matched exactly, so lower
 * levels are not included, and no match gives an empty vector.
 */
#pragma once

#include "db/master/MstVoyageQuestMission.h"
#include "db/models/Rows.h"

// What a mission level of a voyage quest demands.
class MstVoyageQuestMissionModel : public masterdb9::MstVoyageQuestMission {
public:
    using MstVoyageQuestMission::MstVoyageQuestMission;

    static std::vector<MstVoyageQuestMissionModel> getVoyageQuestMissionModels(int questId,
                                                                               int level) {
        return findRows<MstVoyageQuestMissionModel>(QuestId == questId && Level == level).all();
    }
};
