#pragma once

#include "db/master/MstQuest.h"

class UserQuestModel;

// What the player may play now.
class QuestDataManager {
public:
    // Single conditions; QuestGates puts them together.
    static bool isQuestVersionOk(const masterdb3::MstQuest& quest);
    static bool isQuestRookieErrandProgressOk(const masterdb3::MstQuest& quest);
    static bool isQuestClearLimitOk(const masterdb3::MstQuest& quest, const UserQuestModel& record);

    static bool isOpenArea(int areaId);
    // Whether the player has also seen the scene of entering it.
    static bool isAreaHaveBeenTo(int areaId);
    // Whether the player has come as far as a quest of an ordinary area.
    static bool canMoveQuest(int areaId, int questId);
    // Whether an event with the quest runs, which is how those of the special area open.
    static bool isInEvent(int questId);
    // The clears that count against an event's limit.
    static int getEventClearLimitCount(int eventId);
};
