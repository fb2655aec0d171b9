#pragma once

#include <string>
#include <vector>

#include "data/quest/QuestInfo.h"
#include "db/master/MstQuest.h"

class UserQuestModel;

// The quests that there are for the player now.
class QuestDataManager {
public:
    // ---- lists ----
    // What he sees in an area, in the order of its map.
    static std::vector<QuestInfo> getQuestList(int areaId);
    // Of one boss. While an event lasts, bonuses end with it; 0 for none.
    static std::vector<QuestInfo> getColosseumQuestList(int areaId, int64_t bossId,
                                                        int64_t eventFinishTime = 0);
    static std::vector<QuestInfo> getEventQuests(int eventId);
    // Whether he sees it or not. The id is 0 when there is no such quest.
    static QuestInfo getQuestInfo(int areaId, int questId);

    // ---- what he may play ----
    // Single conditions; QuestGates puts them together.
    static bool isQuestVersionOk(const masterdb3::MstQuest& quest);
    static bool isQuestRookieErrandProgressOk(const masterdb3::MstQuest& quest);
    static bool isQuestClearLimitOk(const masterdb3::MstQuest& quest, const UserQuestModel& record);

    static bool isOpenArea(int areaId);
    // Whether the player has also seen the scene of entering it.
    static bool isAreaHaveBeenTo(int areaId);
    static bool isOpenChallengeQuest(int areaId);
    // Whether the player has come as far as a quest; in the special area, as far as its event.
    static bool canMoveQuest(int areaId, int questId);
    // Whether an event with the quest runs, which is how those of the special area open.
    static bool isInEvent(int questId);
    // The clears that count against an event's limit.
    static int getEventClearLimitCount(int eventId);
    // Most quests are free until they are cleared. At a rate they take and give so many times as
    // much, where that is offered.
    static int getStaminaOfNextPlay(const QuestInfo& quest, int rate = 1);
    // Only quests with conditions take keys.
    static bool hasKeysFor(const QuestInfo& quest);
    // -1 for no limit.
    static int getRemainingClearCount(const QuestInfo& quest);

    // ---- what they are ----
    static std::string getQuestMapPrefix(int questId);
    static int getQuestDifficulty(int questId);
    // The highest of its quests.
    static int getEventDifficulty(int eventId);
    // From 0, for none, to 5.
    static int getDifficultyIndex(int difficulty);
    // Red in the lowest byte; -1 where the text keeps its own colour.
    static int getDifficultyColorCode(int difficulty);

    static std::string getEventCategoryByQuestId(int questId);
    static std::string getQuestEventTitle(int eventId);
    static std::string getQuestEventRecommendInfo(int eventId);
    static bool hasHeldBattleRoyal();
};
