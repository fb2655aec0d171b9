/*
 * Checks which events put a sign on the world map and which objects they place in an area. The
 * fixture fills in the schedules, events and quests, and each test adds the rows of its own table
 * before it asks for the list.
 */
#include "data/world/EventSign.h"

#include "data/world/AreaMapObjectInfo.h"
#include "db/master/MstEventQuestRelation.h"
#include "db/master/MstEventSign.h"
#include "db/master/MstQuest.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventScheduleModel.h"
#include "db/models/master/world/MstAreaMapObjectModel.h"
#include "tests/kit/MasterTest.h"

namespace {

class WorldMapTest : public MasterTest {
protected:
    // Event 10 runs, 11 begins tomorrow, 12 the day after.
    WorldMapTest() {
        addRows<MstEventScheduleModel>(
            "serverId, eventId, startDate, finishDate, startTime, finishTime, dayOfWeek, "
            "eventGroup, enable, conditionJson",
            "(1, 10, 20231101, 20231115, -1, 100000, -1, -1, 1, ''),"
            "(2, 11, 20231116, 20231130, -1, -1, -1, -1, 1, ''),"
            "(3, 12, 20231117, 20231130, -1, -1, -1, -1, 1, '')");
        addRows<MstEventModel>("eventId, signId, limitTimeFileName, category, eventGroupId",
                               "(10, 1, 'ten.png', 'Clash', 0), (11, 2, '', 'Clash', 0),"
                               "(12, 3, '', 'Clash', 0)");
        // Events 10 and 11 each have one quest in area 5000; event 12 has none.
        addRows<masterdb3::MstEventQuestRelation>("eventId, areaId, questId, enable",
                                                  "(10, 5000, 1, 1), (11, 5000, 2, 1)");
        addRows<masterdb3::MstQuest>(
            "areaId, questId, sortNo, enable, colosseumGroupBossId, clientVersionLimit",
            "(5000, 1, 1, 1, -1, ''), (5000, 2, 2, 1, -1, '')");
    }
};

TEST_F(WorldMapTest, hasSignsForEventsOfTheNextDay) {
    addRows<masterdb9::MstEventSign>("signId, fileName, priority, areaId",
                                     "(1, 'one.png', 2, 5000), (2, 'two.png', 1, 5000),"
                                     "(3, 'three.png', 3, 5000)");
    // Sign 3 is missing because its event begins later than tomorrow. The others are sorted by
    // rising priority, so two.png with 1 comes before one.png with 2.
    const auto signs = EventSign::getEventSignList();
    ASSERT_EQ(signs.size(), 2);
    EXPECT_EQ(signs[0].fileName, "two.png");
    // Event 11 has no limitTimeFileName, and so its sign shows no time left. Event 10 names
    // ten.png and gets one entry.
    EXPECT_TRUE(signs[0].limitTimeAttentions.empty());
    EXPECT_TRUE(signs[1].hasNew);
    ASSERT_EQ(signs[1].limitTimeAttentions.size(), 1);
    EXPECT_EQ(signs[1].limitTimeAttentions[0].getLimitTime(), "02:46");
}

TEST_F(WorldMapTest, showsThingsOfRunningEventsInTheirArea) {
    addRows<MstAreaMapObjectModel>("areaId, seqNo, eventId, fileName, x, y, enable",
                                   "(5000, 1, -1, 'always.png', 1, 2, 1),"
                                   "(5000, 1, 10, 'ten.png', 1, 2, 1),"
                                   "(5000, 1, 11, 'eleven.png', 1, 2, 1)");
    QuestInfo quest;
    quest.questId = 1;
    // An object with event -1 needs no quest. That of event 10 comes only when a quest of the
    // event is in the list, here quest 1. Event 11 has not begun, so eleven.png stays away. The
    // three rows share seqNo 1, which must not make one replace another.
    EXPECT_EQ(AreaMapObjectInfo::getAreaMapObjectList(5000, {}).size(), 1);
    const auto objects = AreaMapObjectInfo::getAreaMapObjectList(5000, {quest});
    ASSERT_EQ(objects.size(), 2);
    EXPECT_EQ(objects[1].fileName, "ten.png");
    EXPECT_TRUE(objects[1].isVisible());
}

}  // namespace
