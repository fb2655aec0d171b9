#pragma once

#include <vector>

#include "db/models/master/world/MstAreaModel.h"

// Where the quest map opens, and where the player comes from.
struct MapGoal {
    enum TRANSITION_TYPE : int {
        TRANSITION_ENTER = 0,
        TRANSITION_CLEARED = 1,        // back from a won quest
        TRANSITION_LOST = 2,           // from a lost one
        TRANSITION_CANCELED = 3,       // from one that was left, or from the colosseum
        TRANSITION_GUIDE = 4,          // to a quest, an event or a group that a text names
        TRANSITION_EVENT_OPENING = 5,  // back from the opening of old events
    };
    static constexpr int DEFAULT_AREA_ID = 1;

    TRANSITION_TYPE type = TRANSITION_ENTER;
    int areaId = DEFAULT_AREA_ID;
    int questId = -1;
    // A tab of the special island.
    int category = -1;
    // Where a guide leads.
    int eventId = -1;
    int eventGroupId = -1;
    // Tried in turn when the quest isn't there.
    std::vector<int> candidateQuestIds;
    // In a colosseum that the player has opened himself.
    bool isColosseumOpened = false;
    // The quest's group of events is open in the menu, and so is its event there.
    bool isEventGroupOpen = false;
    bool isQuestFolderOpen = false;

    // Colosseums are entered from the special island, at none of their quests.
    static MapGoal toQuest(int64_t areaId, int questId);

    // What the player had open in the map's menu stays so.
    bool isWayBack() const {
        return type == TRANSITION_CLEARED || type == TRANSITION_LOST || type == TRANSITION_CANCELED;
    }
};
