/*
 * Checks which background and which stories the island has at a given time. The terms are set once
 * from JSON, then the manager is asked with the time as an argument, so the test needs no clock.
 */
#include <gtest/gtest.h>

#include "data/quest/SpAreaEventManager.h"
#include "framework/core/UtilityForDateTime.h"
#include "tests/kit/Json.h"

namespace {

int64_t at(const char* time) {
    return UtilityForDateTime::timeStrToSecond(time);
}

TEST(SpAreaEventTest, knowsTheIslandsLookAndStoriesOfADay) {
    auto& events = SpAreaEventManager::getInstance();
    events.setSpAreaEventTerm(Json(
        "{'sub_bgs':["
        "{'bg_id':1,'start_at':'2026/01/01 00:00:00','end_at':'2026/01/31 00:00:00','priority':1},"
        "{'bg_id':2,'start_at':'2026/01/10 00:00:00','end_at':'2026/01/11 00:00:00','priority':5,"
        "'bgm_file_name':'bgm_feast.ogg'}],"
        "'scenarios':[{'scenario_id':7,'start_at':'2026/01/10 00:00:00',"
        "'end_at':'2026/01/11 00:00:00'}]}"));
    // A background of 0 means that none applies. On 10 January both terms hold, and the one with
    // priority 5 wins over the one with 1.
    const struct {
        const char* time;
        int background;
        bool isTold;
    } days[] = {{"2025/12/31 12:00:00", 0, false},
                {"2026/01/05 12:00:00", 1, false},
                {"2026/01/10 12:00:00", 2, true}};
    for (const auto& [time, background, isTold] : days) {
        EXPECT_EQ(events.getSpAreaEventBgData(at(time)).bgId, background) << time;
        EXPECT_EQ(events.isSpAreaScenarioPeriod(7, at(time)), isTold) << time;
        // Scenario 8 has no term, and so nothing limits it.
        EXPECT_TRUE(events.isSpAreaScenarioPeriod(8, at(time)));  // always
    }
    // Null removes the terms; the manager is a singleton and would keep them.
    events.setSpAreaEventTerm(nullptr);
    EXPECT_EQ(events.getSpAreaEventBgData(at("2026/01/05 12:00:00")).bgId, 0);
}

}  // namespace
