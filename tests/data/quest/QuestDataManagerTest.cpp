/*
 * Checks which quests of an area the player may go to, and which quests of the special area have a
 * running event. Both tests fill the tables and then put quest ids to QuestDataManager, among them
 * ids without a row. The rows depend on one another, so changing one can turn the answer for a
 * neighbouring quest.
 */
#include "data/quest/QuestDataManager.h"

#include "db/master/MstAreaMapScenario.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/master/MstEventSchedule.h"
#include "db/master/MstQuest.h"
#include "db/user/UserQuest.h"
#include "tests/kit/MasterTest.h"

namespace {

class QuestDataManagerTest : public MasterTest {};

TEST_F(QuestDataManagerTest, FollowsThePlayerThroughAnArea) {
    // The path follows sortNo, not the order of rows or ids: 11, 17, 12, 13, 14, 15.
    addRows<masterdb3::MstQuest>(
        "questId, areaId, enable, sortNo, clientVersionLimit, colosseumGroupBossId",
        "(13, 1, 1, 4, '', -1), (11, 1, 1, 1, '', -1), (12, 1, 1, 3, '', -1),"
        "(14, 1, 1, 5, '', -1), (15, 1, 0, 6, '', -1), (17, 1, 1, 2, '', -1)");
    // An event that doesn't run hides its quest, which therefore is in nobody's way.
    addRows<masterdb3::MstEventQuestRelation>("eventId, areaId, questId, enable", "(1, 1, 17, 1)");
    addRows<korveldb::UserQuest>("areaId, questId, tryCount, clearCount",
                                 "(1, 11, 1, 1), (1, 12, 1, 0), (1, 14, 1, 1)");
    // 13 is shut because 12 before it was tried but not cleared. 14 is open through its own
    // record, although 13 was never played. 15 is disabled, and 16 and 0 have no row.
    const std::pair<int, bool> kCases[] = {{11, true},  {12, true},  {13, false}, {14, true},
                                           {15, false}, {16, false}, {0, false}};
    for (const auto& [quest, isReached] : kCases) {
        EXPECT_EQ(QuestDataManager::canMoveQuest(1, quest), isReached) << quest;
    }
    // Added last, since the unread scene shuts even quest 11, which is cleared.
    addRows<masterdb8::MstAreaMapScenario>("areaId, timing, scenarioId", "(1, 10, 7)");
    EXPECT_FALSE(QuestDataManager::canMoveQuest(1, 11)) << "the scene of entering is still to come";
}

TEST_F(QuestDataManagerTest, AsksTheEventsOfTheSpecialArea) {
    addRows<masterdb3::MstEventQuestRelation>(
        "eventId, areaId, questId, enable",
        "(1, 5000, 1, 1), (2, 5000, 2, 1), (3, 5000, 3, 1), (4, 5000, 4, 1), (1, 5000, 5, 0),"
        "(2, 5000, 6, 1), (1, 5000, 6, 1), (5, 5000, 7, 1)");
    const std::string columns =
        "serverId, eventId, startDate, finishDate, startTime, finishTime, dayOfWeek, eventGroup, "
        "enable, conditionJson";
    // A -1 leaves a condition unset, so event 3 depends on its weekday alone. The expectations
    // need a clock that stands on a Wednesday after 14 November 2023, when event 2 ended, and
    // within event 1's dates.
    addRows<masterdb4::MstEventSchedule>(columns,
                                         "(1, 1, 20231101, 20231130, -1, -1, -1, -1, 1, ''),"
                                         "(2, 2, 20231101, 20231114, -1, -1, -1, -1, 1, ''),"
                                         "(3, 3, -1, -1, -1, -1, 3, -1, 1, ''),"
                                         "(4, 4, -1, -1, -1, -1, 4, -1, 1, ''),"
                                         "(5, 5, 20231101, 20231130, -1, -1, -1, 77, 1, '')");
    const std::pair<int, bool> kCases[] = {
        {1, true},   // runs
        {2, false},  // is over
        {3, true},   // on Wednesdays
        {4, false},  // on Thursdays
        {5, false},  // belongs to it no more
        {6, true},   // one of its two events runs
        {7, false},  // for other players
        {8, false},
    };
    for (const auto& [quest, isOpen] : kCases) {
        EXPECT_EQ(QuestDataManager::isInEvent(quest), isOpen) << quest;
    }
}

}  // namespace
