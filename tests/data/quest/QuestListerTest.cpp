/*
 * Checks which quests of an area a player is shown, in which order, and what each one tells of
 * events, bonuses, stamina and jewels. The tests write master rows and the player's own records
 * through addRows, then ask QuestDataManager, which has to join them: a relation ties a quest to
 * an event, and a schedule says when that event runs. Dates and hours in the rows are chosen
 * around the test clock, which stands at Wednesday, 15 November 2023, 07:13:20. Moving that clock
 * would change the results.
 */
#include "data/quest/QuestLister.h"

#include "data/event/EventOpenDataManager.h"
#include "data/quest/QuestDataManager.h"
#include "db/master/MstAreaBonus.h"
#include "db/master/MstBonusEvent.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "tests/kit/MasterTest.h"

namespace {

using masterdb3::MstEventQuestRelation;
using masterdb3::MstQuest;
using masterdb4::MstBonusEventSchedule;

class QuestListerTest : public MasterTest {
protected:
    // Keeps the order of the list, so comparing ids checks the sorting as well as the choice.
    static std::vector<int> idsOf(const std::vector<QuestInfo>& quests) {
        std::vector<int> ids;
        for (const QuestInfo& quest : quests) {
            ids.push_back(quest.questId);
        }
        return ids;
    }

    // The values are given by position: area, quest, sortNo, episodeType and so on, with -1 where
    // a quest has no jewel group or boss.
    static void addQuests(const std::string& rows) {
        addRows<MstQuest>(
            "areaId, questId, sortNo, episodeType, jewelGroupId, enable, colosseumGroupBossId, "
            "clientVersionLimit, stamina",
            rows);
    }
    // Runs in November.
    static void addSchedule(int eventId, int startDate = 20231101) {
        // The row's own id is ten times the event's, so a second schedule for the same event would
        // get the same id. The hours and the weekday are -1, which leaves them open.
        addRows<MstEventScheduleModel>(
            "serverId, eventId, startDate, finishDate, startTime, finishTime, dayOfWeek, "
            "eventGroup, enable, conditionJson",
            formatText("(%d, %d, %d, 20231130, -1, -1, -1, -1, 1, '')", eventId * 10, eventId,
                       startDate));
    }
};

TEST_F(QuestListerTest, listsWhatThePlayerSeesInItsOrder) {
    // sortNo runs against the ids: 2, 6 and 1 have 2, 6 and 9, which gives the order expected
    // below.
    addQuests(
        "(5000, 1, 9, 1, -1, 1, -1, '', 5), (5000, 2, 2, 1, -1, 1, -1, '', 5),"
        "(5000, 3, 3, 1, -1, 1, -1, '', 5), (5000, 4, 4, 1, -1, 0, -1, '', 5),"
        "(5000, 5, 5, 1, -1, 1, -1, '', 5), (5000, 6, 6, 1, -1, 1, -1, '', 5),"
        "(5000, 7, 7, 1, -1, 1, 70, '', 5)");
    addRows<MstEventQuestRelation>("eventId, areaId, questId, enable",
                                   "(10, 5000, 2, 1), (11, 5000, 3, 1), (12, 5000, 5, 1),"
                                   "(13, 5000, 6, 1), (14, 5000, 6, 1)");
    // Quest 5 has 3 clears against event 12's limit of 3 and drops out. The limit of 0 on event 14
    // doesn't hide quest 6, so 0 means no limit.
    addRows<MstEventModel>("eventId, eventType, category, clearLimit",
                           "(10, 'Event::Clash', 'Clash', 0), (11, 'Event::Clash', 'Clash', 0),"
                           "(12, '', 'Clash', 3), (13, '', 'Clash', 4), (14, '', 'Clash', 0)");
    addSchedule(10);
    addSchedule(12);
    addSchedule(13);
    addSchedule(14, 20231105);
    // Quest 2 was tried once and never cleared; the try alone is enough to make it no longer new.
    addRows<UserQuestModel>("areaId, questId, tryCount, clearCount, clearLimitCount",
                            "(5000, 5, 3, 3, 3), (5000, 2, 1, 0, 0)");

    const auto quests = QuestDataManager::getQuestList(5000);
    // 3 has an event that doesn't run, 4 is switched off, 5 was cleared too often, 7 is a boss's.
    ASSERT_EQ(idsOf(quests), (std::vector{2, 6, 1}));
    EXPECT_EQ(quests[0].eventId, 10);
    EXPECT_EQ(quests[0].eventType, "Event::Clash");
    EXPECT_TRUE(quests[0].isInEvent());
    EXPECT_FALSE(quests[0].isNew);
    EXPECT_EQ(quests[1].eventId, 14) << "of two events the one that began last counts";
    EXPECT_EQ(quests[2].eventId, -1);
    EXPECT_EQ(idsOf(QuestDataManager::getColosseumQuestList(5000, 70)), std::vector{7});

    EXPECT_EQ(QuestDataManager::getQuestInfo(5000, 5).clearCount, 3) << "whether he sees it or not";
    EXPECT_EQ(QuestDataManager::getQuestInfo(5000, 3).eventType, "Event::Clash");
    EXPECT_EQ(QuestDataManager::getQuestInfo(5000, 3).eventId, -1) << "it doesn't run";
    EXPECT_EQ(QuestDataManager::getQuestInfo(5000, 99).questId, 0);
    // The quests of an event are found even if the player has used up his clears.
    EXPECT_EQ(idsOf(QuestDataManager::getEventQuests(12)), std::vector{5});
}

TEST_F(QuestListerTest, showsEventsThatThePlayerOpened) {
    addQuests("(5000, 1, 9, 1, -1, 1, -1, '', 5), (5000, 2, 8, 1, -1, 1, -1, '', 5)");
    addRows<MstEventQuestRelation>("eventId, areaId, questId, enable",
                                   "(10, 5000, 1, 1), (11, 5000, 2, 1)");
    // The level is out of a new player's reach, so event quests stay locked until the test unlocks
    // the category itself.
    addRows<MstUnlockLevelModel>("serverId, category, level", "(1, 2, 999)");
    const JsonTree opened(R"({"current_user_event_opens":[
        {"event_id":10,"end_at":"2023/11/16 00:00:00"},
        {"event_id":11,"end_at":"2023/11/14 00:00:00"},
        {"colosseum_group_boss_id":70,"end_at":"2023/11/16 00:00:00"}]})");
    auto& opens = EventOpenDataManager::getInstance();
    opens.setOpenDatas(ServerObject(opened));
    EXPECT_TRUE(QuestDataManager::getQuestList(5000).empty()) << "he hasn't come that far";

    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_EVENT_QUEST);
    const auto quests = QuestDataManager::getQuestList(5000);
    ASSERT_EQ(idsOf(quests), std::vector{1});
    EXPECT_TRUE(quests[0].eventOpenReleased);
    // The row says 9; a quest of an event the player opened gets 0 instead and so moves to the
    // front.
    EXPECT_EQ(quests[0].sortNo, 0);
    EXPECT_TRUE(opens.isOpenEvent(10));
    EXPECT_FALSE(opens.isOpenEvent(11)) << "its time is up";
    EXPECT_TRUE(opens.isOpenColosseum(70));
    // Two openings still hold, event 10 and boss 70, but only the event is counted here.
    EXPECT_EQ(opens.getOpenEventSize(), 1);
}

TEST_F(QuestListerTest, halvesTheStaminaWhileABonusRuns) {
    addQuests("(1, 1, 1, 1, -1, 1, -1, '', 5), (1, 2, 2, 1, -1, 1, -1, '', 5)");
    addRows<masterdb9::MstBonusEvent>("bonusId, enable, iconFileName",
                                      "(2, 1, 'half.png'), (3, 1, 'more.png'), (4, 0, 'off.png')");
    const std::string columns =
        "areaId, questId, bonusId, startDate, finishDate, startTime, finishTime, dayOfWeek, "
        "eventType, enable";
    // A questId of -1 means the whole area. Bonus 4 is switched off in its own table though its
    // schedule is on, and for quest 1 only the first of the two Wednesday rows holds at 07:13:20.
    addRows<MstBonusEventSchedule>(
        columns,
        "(1, -1, 3, 20231101, 20231115, -1, -1, -1, '', 1),"  // its last day
        "(1, -1, 4, 20231112, 20231130, -1, -1, -1, '', 1),"  // switched off
        "(1, 1, 2, 20231110, -1, 60000, 80000, 3, '', 1),"    // on Wednesdays from six to eight
        "(1, 1, 2, 20231111, -1, 80000, 90000, 3, '', 1)");
    const auto quests = QuestDataManager::getQuestList(1);
    ASSERT_EQ(quests.size(), 2);
    // Half of 5 is 2.5, rounded up to 3. Quest 2 has only the area's bonus, which changes the icon
    // but leaves its stamina at 5.
    EXPECT_EQ(quests[0].getStamina(), 3);
    EXPECT_EQ(quests[1].bonusIconFileName, "more.png");
    EXPECT_TRUE(quests[1].hasBonus());
    EXPECT_EQ(quests[1].getStamina(), 5);
}

// Two quests that are a group, one that gives nothing, a challenge; and ten for the area.
TEST_F(QuestListerTest, countsTheJewelsThatAreLeft) {
    addQuests(
        "(1, 1, 1, 1, 5, 1, -1, '', 5), (1, 2, 2, 1, 5, 1, -1, '', 5),"
        "(1, 3, 3, 1, -1, 1, -1, '', 5), (1, 4, 4, 3, 6, 1, -1, '', 5)");
    // Only the row of type Jewel adds to the sum, so the count starts at 12 and not 13.
    addRows<masterdb9::MstAreaBonus>("serverId, areaId, contentType, contentId, quantity",
                                     "(1, 1, 'Jewel', 0, 10), (2, 1, 'Character', 8, 1)");
    // The start is 10 for the area, 1 for group 5 and 1 for the challenge. A group pays when its
    // last quest is cleared, so clearing quest 1 leaves 12 and makes quest 2 the one that pays.
    // After quest 3 the area's ten are gone too, though the challenge is still open: 12 - 1 - 10 =
    // 1.
    const struct {
        int cleared;
        int left;
        bool canReceive;  // for the second one
    } steps[] = {{0, 12, false}, {1, 12, true}, {2, 11, false}, {3, 1, false}, {4, 0, false}};
    for (const auto& step : steps) {
        // Clears add up from step to step; the first step adds none and shows the untouched state.
        if (step.cleared > 0) {
            addRows<UserQuestModel>("areaId, questId, clearCount",
                                    formatText("(1, %d, 1)", step.cleared));
        }
        EXPECT_EQ(AreaProgress({1}).getJewelsLeft(1), step.left) << step.cleared;
        EXPECT_EQ(QuestDataManager::getQuestInfo(1, 2).canReceiveJewel, step.canReceive)
            << step.cleared;
    }
}

}  // namespace
