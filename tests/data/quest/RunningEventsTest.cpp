/*
 * Checks the condition that picks the running rows of a schedule table, by storing a table of
 * cases and querying them all at one moment.
 */
#include "data/quest/RunningEvents.h"

#include "db/master/MstBonusEventSchedule.h"
#include "db/models/Rows.h"
#include "framework/core/TextFormat.h"
#include "tests/kit/MasterTest.h"

namespace {

using masterdb4::MstBonusEventSchedule;

using RunningEventsTest = MasterTest;

// It is Wednesday, 15 November 2023, 07:13:20.
TEST_F(RunningEventsTest, KeepTheirDaysAndHours) {
    // Dates are written as year, month, day and times as hour, minute, second, each in one number,
    // so 71320 is 07:13:20; -1 leaves a bound open. With both dates set, the start time belongs to
    // the first day and the finish time to the last, which is why 200000 to 30000 still runs in
    // between. Without dates the hours hold for each day.
    const struct {
        const char* what;
        const char* times;  // start date, finish date, start time, finish time, day of the week
        bool isRunning;
    } cases[] = {
        {"always", "-1, -1, -1, -1, -1", true},
        {"on its first day", "20231115, 20231120, -1, -1, -1", true},
        {"on its last day", "20231101, 20231115, -1, -1, -1", true},
        {"from tomorrow", "20231116, 20231120, -1, -1, -1", false},
        {"until yesterday", "20231101, 20231114, -1, -1, -1", false},
        {"each morning", "-1, -1, 70000, 80000, -1", true},
        {"each noon", "-1, -1, 120000, 130000, -1", false},
        {"its first second", "20231115, 20231120, 71320, -1, -1", true},
        {"a second before", "20231115, 20231120, 71321, -1, -1", false},
        {"its last second", "20231101, 20231115, -1, 71320, -1", true},
        {"a second after", "20231101, 20231115, -1, 71319, -1", false},
        {"began late on another day", "20231101, 20231120, 200000, 30000, -1", true},
        {"on Wednesdays", "-1, -1, -1, -1, 3", true},
        {"on Saturdays", "-1, -1, -1, -1, 6", false},
    };
    int id = 0;
    for (const auto& c : cases) {
        // Each case is stored twice, on and off. The area serves as a key: case 0 gets 0 and -1,
        // case 1 gets 1 and -2, so no two collide.
        addRows<MstBonusEventSchedule>(
            "areaId, startDate, finishDate, startTime, finishTime, dayOfWeek, enable",
            formatText("(%d, %s, 1), (%d, %s, 0)", id, c.times, -1 - id, c.times));
        ++id;
    }
    const auto running = findRows<MstBonusEventSchedule>(isRunning<MstBonusEventSchedule>(kNow))
                             .all(&MstBonusEventSchedule::areaId);
    for (int i = 0; i < id; ++i) {
        // The bool counts as 1 or 0, so a row found twice would fail as well.
        EXPECT_EQ(std::ranges::count(running, i), cases[i].isRunning) << cases[i].what;
        EXPECT_EQ(std::ranges::count(running, -1 - i), 0) << "it is switched off";
    }
}

}  // namespace
