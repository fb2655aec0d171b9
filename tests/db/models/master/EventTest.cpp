/*
 * Checks events, schedules, campaigns, errands and friend rankings, mostly by their behaviour at
 * the edges of a period. Rows are placed around kNow with period(), and the questions are asked at
 * that second or just beside it. Whether the last second still counts depends on the model: event
 * schedules, bonuses, backgrounds and errand groups include it, jewel events and friend rankings
 * don't. Tests that loop over cases clear their tables in each pass, because the cases reuse the
 * same ids.
 */
#include "db/models/RZAppConfig.h"
#include "db/models/master/event/MstEventCharacterBoostModel.h"
#include "db/models/master/event/MstEventGroupModel.h"
#include "db/models/master/event/MstEventHelpModel.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventOpenModel.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/master/event/MstEventScheduleModel.h"
#include "db/models/master/home/MstBonusScheduleModel.h"
#include "db/models/master/home/MstErrandBonusModel.h"
#include "db/models/master/home/MstErrandGroupModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "db/models/master/home/MstFellowRankModel.h"
#include "db/models/master/home/MstFellowRankScoreModel.h"
#include "db/models/master/home/MstHomeAreaScheduleSubBgModel.h"
#include "db/models/master/shop/MstJewelEventModel.h"
#include "db/models/master/world/MstAreaMapObjectModel.h"
#include "db/user/UserFellowRank.h"
#include "db/user/UserTimeLimitEvent.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/PackedDate.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/MasterTest.h"

namespace {

using Ids = std::vector<int64_t>;

class MasterEventTest : public MasterTest {};

TEST_F(MasterEventTest, knowsEventsAndTheirQuests) {
    using Event = MstEventModel;
    addRows<Event>("eventId, eventType, category, eventGroupId, scoreEventType",
                   "(1, 'Event::Clash', 'Clash', 8, 2), (2, '', '', 0, -1)");
    EXPECT_EQ(Event::getEventType(1), Event::EVENT_CLASH_TYPE);
    EXPECT_EQ(Event::getEventCategory(3), "");
    EXPECT_EQ(Event::getEventGroupId(1), 8);
    // A stored group of 0 means no group and is reported as -1, the same as an event that doesn't
    // exist.
    EXPECT_EQ(Event::getEventGroupId(2), -1);
    EXPECT_EQ(Event::getEventGroupId(-5), -1);
    EXPECT_EQ(Event::getScoreEventRecords(Event::SCOREEVENTTYPE_CHALLENGE).size(), 1);
    EXPECT_TRUE(Event::getRecords(-1).empty());

    addRows<MstEventQuestRelationModel>("eventId, questId", "(1, 10), (2, 10)");
    // Quest 10 belongs to two events, and the first relation decides.
    EXPECT_EQ(MstEventQuestRelationModel::getEventIdByQuestId(10), 1);
    EXPECT_EQ(MstEventQuestRelationModel::getEventIdByQuestId(11), -1);
    addRows<MstEventGroupModel>("eventGroupId, name", "(8, 'folder')");
    EXPECT_EQ(MstEventGroupModel::getEventGroupModel(8)->name, "folder");
    EXPECT_FALSE(MstEventGroupModel::getEventGroupModel(9));

    MstEventCharacterBoostModel boost;
    boost.charactersJson = R"({"character_ids":[3,"x",5]})";
    // Entries that aren't numbers are skipped without losing the rest.
    EXPECT_EQ(boost.parseCharactersJson(), (Ids{3, 5}));
    EXPECT_EQ(MstAreaMapObjectModel::getColosseumEventId(), 710001);
}

TEST_F(MasterEventTest, endsAnEventWithThePlayersOwnTime) {
    using Schedule = MstEventScheduleModel;
    // The schedules without a limit run from midnight to 23:59:59 of this day, and kNow lies
    // within it.
    const int64_t midnight = packedMoment(20231115, 0);
    const std::string hour = R"({"time_limit":3600})";
    // With a time limit, the event starts when the player did and finishes after the limit or at
    // the schedule's own end, whichever is earlier. Started at kNow - 3600, it ends at kNow and is
    // still available; one second earlier, it is over. A finishDate of 0 sets no end, so the limit
    // alone decides. In "never longer" the schedule's end is already past and wins over kNow +
    // 3600.
    const struct {
        std::string name;
        int finishDate;
        std::string condition;
        // Without a time limit this is ignored: "no limit" has a start by the player but still
        // begins at midnight.
        int64_t started;  // by the player; 0 for never
        int64_t start, finish;
        // The popup is due while there is a limit and the player hasn't started yet.
        bool isAvailable, isWarned;
    } cases[] = {
        {"no limit", 20231115, "", kNow - 10, midnight, midnight + 86399, true, false},
        {"an empty limit", 20231115, "{}", 0, midnight, midnight + 86399, true, false},
        {"not started", 20231115, hour, 0, midnight, midnight + 86399, true, true},
        {"ends now", 20231115, hour, kNow - 3600, kNow - 3600, kNow, true, false},
        {"ended", 20231115, hour, kNow - 3601, kNow - 3601, kNow - 1, false, false},
        {"no end", 0, hour, kNow, kNow, kNow + 3600, true, false},
        {"never longer", 20231101, hour, kNow, kNow, packedMoment(20231101, 235959), true, false},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        Schedule::Database::current->execute("DELETE FROM MstEventSchedule_");
        // A start left over from the previous pass would make "not started" look started, since
        // the schedule is 7 in each.
        litesql::deleteFrom<korveldb::UserTimeLimitEvent>();
        addRows<Schedule>("serverId, eventId, startDate, finishDate, dayOfWeek, conditionJson",
                          "(7, 70, 20231115, " + std::to_string(row.finishDate) + ", -1, '" +
                              row.condition + "')");
        if (row.started) {
            addRows<korveldb::UserTimeLimitEvent>("eventScheduleId, startAt",
                                                  "(7, " + std::to_string(row.started) + ")");
        }
        const auto schedule = Schedule::getModel(70);
        ASSERT_TRUE(schedule);
        EXPECT_EQ(schedule->getStartTime(), row.start);
        EXPECT_EQ(schedule->getFinishTime(), row.finish);
        // The row count is compared with a bool, so it must be exactly 1 or 0.
        EXPECT_EQ(Schedule::getAvailableEventSchedule({*schedule}, kNow).size(), row.isAvailable);
        EXPECT_EQ(Schedule::isNeedTimeLimitPopup(7), row.isWarned);
    }
    // This reads the schedule left by the last pass. The limit comes back as stored, 3600, without
    // a division.
    EXPECT_EQ(Schedule::getTimeLimitToMinutes(7), 3600);
    EXPECT_EQ(Schedule::getTimeLimitToMinutes(8), 0);
    EXPECT_FALSE(Schedule::getModel(71));
    Schedule schedule;
    schedule.attentionTabDisplayFinishDate = -1;
    EXPECT_EQ(schedule.getAttentionFinishTime(), -1);
    // The player's own time doesn't begin to show what is never shown.
    addRows<korveldb::UserTimeLimitEvent>("eventScheduleId, startAt",
                                          "(9, " + std::to_string(kNow) + ")");
    // The id ties this schedule, which isn't stored, to the player's start added above.
    schedule.serverId = 9;
    schedule.conditionJson = R"({"time_limit":3600})";
    schedule.dayOfWeek = -1;
    schedule.attentionTabDisplayFinishDate = 0;
    EXPECT_EQ(schedule.getAttentionFinishTime(), -1);
}

TEST_F(MasterEventTest, opensOldEventsAndHelps) {
    using Open = MstEventOpenModel;
    addRows<Open>("serverId, category, requiredPoint, releaseSecond", "(1, 'ClashHard', 20, 60)");
    EXPECT_EQ(Open::getEventOpenId("ClashHard"), 1);
    EXPECT_EQ(Open::getRequiredPoint("ClashHard"), 20);
    // An unknown category gives 0 and not -1.
    EXPECT_EQ(Open::getReleaseSecond("Adventure"), 0);
    EXPECT_EQ(Open::getModels().size(), 1);

    using Help = MstEventHelpModel;
    addRows<Help>("category, title, etcJson",
                  R"((3, 'broken', ''), (3, 'general', '{}'), (3, 'card', '{"content_id":5}'))");
    // Without a filter the first row of the category is taken, even with an empty etcJson.
    EXPECT_EQ(Help::getOneHelpFromCategory(3)->title, "broken");
    EXPECT_FALSE(Help::getOneHelpFromCategory(4));
    EXPECT_EQ(Help::getAllHelpFromCategory(3).size(), 3);
    EXPECT_EQ(Help::getOneHelpFromFilterCondition(3, 5)->title, "card");
    // The condition 0 stands for helps without a content_id. The row 'broken' comes earlier but is
    // passed over, as its etcJson is no JSON object.
    EXPECT_EQ(Help::getOneHelpFromFilterCondition(3, 0)->title, "general");
    // A content id without a match doesn't fall back to the general help.
    EXPECT_FALSE(Help::getOneHelpFromFilterCondition(3, 6));

    using Bonus = MstBonusScheduleModel;
    const auto reward = Bonus::getBonusScheduleTypeWithString("SnsCampaignReward");
    EXPECT_FALSE(Bonus::inBonus(reward, kNow));
    addRows<Bonus>("bonusType, startAt, endAt", "(1, " + period(-1, 0) + ")");
    EXPECT_TRUE(Bonus::inBonus(reward, kNow));
    // Names are matched with case, so this one doesn't lead to the running bonus.
    EXPECT_FALSE(Bonus::inBonus(Bonus::getBonusScheduleTypeWithString("snscampaignreward"), kNow));

    using Background = MstHomeAreaScheduleSubBgModel;
    // The higher priority number wins while both run. Background 2 ends at kNow and gives way to 1
    // in the next second, and 1 ends a second after that.
    addRows<Background>("bgId, priority, startAt, endAt",
                        "(1, 3, " + period(-1, 1) + "), (2, 5, " + period(-1, 0) + ")");
    EXPECT_EQ(Background::getModel(kNow)->bgId, 2);
    EXPECT_EQ(Background::getModel(kNow + 1)->bgId, 1);
    EXPECT_FALSE(Background::getModel(kNow + 2));
}

TEST_F(MasterEventTest, repeatsJewelEventsInCycles) {
    using Schedule = MstJewelEventScheduleModel;
    // A positive interval splits the period into cycles counted from startAt. At 250 seconds with
    // an interval of 100, two cycles are over, so the current one runs from 200 to 300, or to 260
    // if the period ends there. Before the start the first cycle is given, though it isn't
    // running. An interval of 0 makes the whole period one cycle, and the end itself is already
    // outside it.
    const struct {
        std::string name;
        int interval;
        std::string period;
        int64_t now, start, finish;
        bool isRunning;
    } cases[] = {
        {"first cycle", 100, period(0, 1000), kNow, kNow, kNow + 100, true},
        {"third cycle", 100, period(0, 1000), kNow + 250, kNow + 200, kNow + 300, true},
        {"cut short", 100, period(0, 260), kNow + 250, kNow + 200, kNow + 260, true},
        {"before", 100, period(1, 1000), kNow, kNow + 1, kNow + 101, false},
        {"no end", 100, std::to_string(kNow) + ", 915116400", kNow + 950, kNow + 900, kNow + 1000,
         true},
        {"once", 0, period(0, 10), kNow + 9, kNow, kNow + 10, true},
        {"over", 0, period(0, 10), kNow + 10, kNow, kNow + 10, false},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        // The group ids are looked up over the whole table, so rows of earlier cases would add to
        // the result.
        Schedule::Database::current->execute("DELETE FROM MstJewelEventSchedule_");
        addRows<Schedule>("groupId, interval, startAt, endAt",
                          "(4, " + std::to_string(row.interval) + ", " + row.period + ")");
        const auto schedule = findRows<Schedule>().first();
        EXPECT_EQ(schedule->getStartTime(row.now), row.start);
        EXPECT_EQ(schedule->getFinishTime(row.now), row.finish);
        EXPECT_EQ(Schedule::getCurrentJewelGroupId(row.now), row.isRunning ? Ids{4} : Ids());
    }
    addRows<Schedule>("groupId, interval, startAt, endAt", "(5, 0, " + period(0, 1) + ")");
    // Group 4 is still scheduled from the last case but has no event here. Event 2 belongs to
    // group 6, which has no schedule, so event 1 remains.
    addRows<MstJewelEventModel>("uniqueId, groupId", "(1, 5), (2, 6)");
    EXPECT_EQ(column(MstJewelEventModel::getCurrentJewelEvent(kNow), &MstJewelEventModel::uniqueId),
              Ids{1});
}

TEST_F(MasterEventTest, startsErrandsAnewAtFourOClock) {
    using Group = MstErrandGroupModel;
    const auto at = [](int date, int time) { return packedMoment(date, time); };
    // Times are written as hhmmss, and a day begins at 04:00:00: 35959 on May 10 still belongs to
    // May 9. Weeks run from Monday to Monday with the same shift, so 03:00 on Monday the 13th is
    // in the week of the 6th.
    const struct {
        int date, time;  // now
        const char* type;
        // A day the month doesn't have runs over into the next one: April 31 becomes May 1, and
        // February 31 in 2026 becomes March 3. The end is one month after the start found, which
        // gives June 1 for a start on May 1.
        int dayOfMonth;
        int startDate, endDate;
    } cases[] = {
        {20240510, 35959, "Daily", 0, 20240509, 20240510},
        {20240510, 40000, "Daily", 0, 20240510, 20240511},
        {20240513, 30000, "Weekly", 0, 20240506, 20240513},  // a Monday
        {20240513, 40000, "Weekly", 0, 20240513, 20240520},
        {20240512, 120000, "Weekly", 0, 20240506, 20240513},
        {20240110, 120000, "Premium", 15, 20231215, 20240115},
        {20240115, 30000, "Premium", 15, 20231215, 20240115},
        {20240115, 40000, "Premium", 15, 20240115, 20240215},
        {20240505, 120000, "Premium", 31, 20240501, 20240601},
        {20240531, 120000, "Premium", 31, 20240531, 20240701},
        {20260301, 120000, "Premium", 31, 20260131, 20260303},
        {20260301, 120000, "Premium", 30, 20260130, 20260302},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.type) + " " + std::to_string(row.date));
        const int64_t now = at(row.date, row.time);
        Group group;
        group.gloupType = std::string("ErrandGroup::") + row.type;
        group.dayOfMonth = row.dayOfMonth;
        // With 915116400 as both dates the group has no period of its own, and it is worked out
        // from the type and the current time.
        group.startAt = litesql::DateTime(915116400);
        group.endAt = litesql::DateTime(915116400);
        EXPECT_EQ(group.getPeriod(now).start, at(row.startDate, 40000));
        EXPECT_EQ(group.getPeriod(now).end, at(row.endDate, 40000));
        // Real dates take precedence over the cycle of the type and are returned unchanged.
        group.startAt = litesql::DateTime(at(row.startDate, 50000));
        group.endAt = litesql::DateTime(at(row.startDate, 60000));
        EXPECT_EQ(group.getPeriod(now).start, at(row.startDate, 50000));
        EXPECT_EQ(group.getPeriod(now).end, at(row.startDate, 60000));
    }
}

TEST_F(MasterEventTest, findsOpenErrands) {
    using Group = MstErrandGroupModel;
    using Errand = MstErrandModel;
    // Groups 1, 2 and 5 differ in how long they run, and 5 is already over. Group 3 starts last of
    // the open ones but has no errands, so group 2 sets the latest start for type A.
    addRows<Group>("serverId, gloupType, category, startAt, endAt",
                   "(1, 'A', 5, " + period(-9, 20) + "), (2, 'A', 6, " + period(-5, 10) +
                       "), (3, 'A', 6, " + period(-1, 9) + "), (4, 'B', 7, " + kAlways +
                       "), (5, 'A', 6, " + period(-2, -1) + ")");
    addRows<Errand>(
        "serverId, serverParentErrandId, errandGroupId, errandType, title, "
        "thumbnailImage",
        "(10, 9, 1, 'Errand::QuestDeck::Invitation', 'Thank %s %d', 'a.png'),"
        "(11, 0, 2, '', '100%', '')");
    EXPECT_EQ(Group::getLastStartAt("A", 1, kNow), kNow - 5)
        << "a group without errands doesn't count";
    EXPECT_EQ(Group::getLastStartAt("C", 1, kNow), -1);
    EXPECT_EQ(Group::getGroupType(4), "B");
    EXPECT_EQ(Group::getGroupType(9), "");
    EXPECT_EQ(Group::getErrandGroupCategory(1), 5);
    EXPECT_EQ(Group::getErrandGroupCategory(9), -1);
    // The groups come back in the order 1, 4, not in the order asked for, and 5 is dropped because
    // it has ended.
    EXPECT_EQ(column(Group::getAvailableModelsOf({5, 4, 1}, kNow), &Group::serverId), (Ids{1, 4}));
    // Group 4 has no end. Its stored value, 915116400, is smaller than the other ends, so a plain
    // minimum would pick it wrongly.
    EXPECT_EQ(Group::getAvailableEarliestEndAtOf({1, 2, 4}, kNow), kNow + 10);
    // If no open group has a real end, the value for no end is returned, while no open group at
    // all gives an empty optional.
    EXPECT_EQ(Group::getAvailableEarliestEndAtOf({4}, kNow), 915116400);
    EXPECT_EQ(Group::getAvailableEarliestEndAtOf({5}, kNow), std::nullopt);

    // The first twelve characters are compared, which covers the inserted name but not what
    // becomes of %d.
    EXPECT_EQ(Errand::getErrand(10)->getTitleWithReplace("x1:Ann").substr(0, 12), "Thank x1:Ann");
    // This title has a lone percent sign and must come back as it is.
    EXPECT_EQ(Errand::getErrand(11)->getTitleWithReplace("x1:Ann"), "100%");
    EXPECT_EQ(Errand::getErrandParentId(10), 9);
    EXPECT_EQ(Errand::getErrandParentId(12), -1);
    EXPECT_EQ(Errand::getAllImageErrands().size(), 1);
    addRows<MstErrandBonusModel>("displayImage", "('a.png'), ('-'), ('')");
    // Both '-' and an empty text mean that a bonus has no image.
    EXPECT_EQ(MstErrandBonusModel::getAllImageErrandBonuses().size(), 1);
}

TEST_F(MasterEventTest, hidesSpecialErrandsFromLowRanks) {
    const DeviceStorage device;
    device.put("assets/app_config.json", R"({"eneble_user_rank_for_special_errand":50})");
    // The config is dropped after the file is written, so that the rank of 50 is read from it.
    RZAppConfig::dispose();
    using Group = MstErrandGroupModel;
    addRows<Group>("serverId, gloupType, startAt, endAt",
                   "(1, 'ErrandGroup::Special', " + period(-5, 0) + ")");
    addRows<MstErrandModel>("serverId, errandGroupId", "(10, 1)");
    // Rank 49 is below the configured 50 and sees no special errand, while 50 itself is enough.
    EXPECT_EQ(Group::getLastStartAt(Group::TYPE_SPECIAL, 49, kNow), -1);
    EXPECT_EQ(Group::getLastStartAt(Group::TYPE_SPECIAL, 50, kNow), kNow - 5);
    // Dropped again so that later tests don't go on with this rank.
    RZAppConfig::dispose();
}

TEST_F(MasterEventTest, ordersRankingsAmongFriends) {
    using Ranking = MstFellowRankModel;
    // At kNow rankings 1 and 4 have ended but are still on display, 2 and 3 are running, and 5 has
    // the score category 0, which keeps it out of the lists.
    addRows<Ranking>("id, serverId, questId, scoreCategory, startAt, endAt, displayEndAt",
                     "(5, 1, 10, 1, " + period(-9, -1) + ", 2000000000)," + "(9, 2, 11, 1, " +
                         period(-9, 20) + ", 2000000000)," + "(7, 3, 12, 1, " + period(0, 10) +
                         ", 2000000000)," + "(3, 4, 13, 1, " + period(-9, 0) + ", 2000000000)," +
                         "(8, 5, 14, 0, " + period(-9, 20) + ", 2000000000)");
    // Running rankings come first, then those that are over.
    EXPECT_EQ(column(Ranking::getCurrentVisibleRankings(kNow), &Ranking::serverId),
              (Ids{3, 2, 4, 1}));
    EXPECT_EQ(column(Ranking::getCurrentRankings(kNow), &Ranking::serverId), (Ids{3, 2}));
    EXPECT_TRUE(Ranking::isRankingOpenQuest(11, kNow));
    // Ranking 4 ends at kNow and its quest is already closed.
    EXPECT_FALSE(Ranking::isRankingOpenQuest(13, kNow));
    EXPECT_FALSE(Ranking::isRankingOpenQuest(14, kNow));
    EXPECT_TRUE(Ranking::queryById(5).empty());
    // The false lifts a filter that is on by default and hides this row.
    EXPECT_EQ(Ranking::queryById(5, false).size(), 1);
    addRows<MstFellowRankScoreModel>("serverId, fellowRankId, bonusRank",
                                     "(1, 2, -1), (2, 2, 0), (3, 3, 1)");
    EXPECT_EQ(MstFellowRankScoreModel::queryByFellowRankId(2).size(), 2);
    // Score 1 with bonusRank -1 gives way to score 2, whose bonusRank is 0.
    EXPECT_EQ(MstFellowRankScoreModel::queryExceptBonuskById(2).front().serverId, 2);
    EXPECT_EQ(Ranking::getNewRankings(kNow).size(), 2);
}

}  // namespace
