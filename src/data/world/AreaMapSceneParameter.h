#pragma once

#include <cstdint>
#include <vector>

#include "db/models/master/world/MstAreaModel.h"

// Where the next quest map opens. Whoever leads there says so first; the map itself notes what a
// quest, or another screen, shall find again afterwards.
class AreaMapSceneParameter {
public:
    static constexpr int DEFAULT_AREA_ID = 1;
    static constexpr int INVALID_QUEST_ID = -1;
    static constexpr int INVALID_CATEGORY = -1;

    enum TRANSITION_TYPE : int {
        TRANSITION_ENTER = 0,
        TRANSITION_CLEARED = 1,        // back from a won quest
        TRANSITION_LOST = 2,           // from a lost one
        TRANSITION_CANCELED = 3,       // from one that was left, or from the colosseum
        TRANSITION_GUIDE = 4,          // to a quest, an event or a group that a text names
        TRANSITION_EVENT_OPENING = 5,  // back from the opening of old events
    };

    static AreaMapSceneParameter& getInstance();

    // What the menu had open stays so only for the ways back.
    void setParameter(TRANSITION_TYPE type, int areaId, int questId = INVALID_QUEST_ID);
    bool isColosseum() const { return MstAreaModel::isColosseumArea(areaId); }
    bool isExtraQuest() const { return MstAreaModel::isExtraQuest(areaId); }

    TRANSITION_TYPE transitionType = TRANSITION_ENTER;
    int areaId = DEFAULT_AREA_ID;
    int questId = INVALID_QUEST_ID;
    // A tab of the special island.
    int category = INVALID_CATEGORY;
    // Where a guide leads; -1 for nowhere.
    int guideEventId = -1;
    int guideEventGroupId = -1;
    // Tried in turn when the quest isn't there.
    std::vector<int> candidateQuestIds;

    // The boss that was fought last, and whether the player had opened the colosseum himself.
    int colosseumBossId = -1;
    int64_t colosseumCharacterId = -1;
    bool isColosseumOpened = false;

    bool isQuestFolderOpen = false;
    bool isEventGroupOpen = false;
};
