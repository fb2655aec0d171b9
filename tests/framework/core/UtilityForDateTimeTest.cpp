/*
 * Checks the date rules against a clock that is held still. Three kinds of day are told apart: the
 * calendar day from midnight, the game day from 04:00 and the event day from noon. Dates packed
 * into decimal integers are unpacked to seconds and packed again.
 */
#include "framework/core/PackedDate.h"
#include "framework/core/UtilityForDateTime.h"

#include <gtest/gtest.h>

#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"

namespace {

using namespace UtilityForDateTime;
using lussetBase::util::LTDateTime;

int64_t at(const char* text) {
    return timeStrToSecond(text);
}

// Holds the clock, which counts in microseconds, at 13:00 on a Wednesday, and releases it so that
// later tests see the real time.
struct GameDays : testing::Test {
    GameDays() {
        LTDateTime::setTimeDiff("+0900");
        Clock::hold(at("2024/01/31 13:00:00") * 1'000'000);
    }
    ~GameDays() override { Clock::release(); }
};

TEST_F(GameDays, ChangeAtFour) {
    // 03:00 on February 1 still belongs to the game day of January 31. Each pair is also asked in
    // reverse, since the order must not matter.
    const struct {
        const char* a;
        const char* b;
        bool isChanged;
    } kCases[] = {
        {"2024/01/05 03:59:59", "2024/01/05 04:00:00", true},
        {"2024/01/05 04:00:00", "2024/01/06 03:59:59", false},
        {"2024/01/31 05:00:00", "2024/02/01 03:00:00", false},
        // The same day of another month is another day.
        {"2024/01/05 05:00:00", "2024/02/05 05:00:00", true},
    };
    for (const auto& given : kCases) {
        EXPECT_EQ(isDayChanged(at(given.a), at(given.b)), given.isChanged) << given.a;
        EXPECT_EQ(isDayChanged(at(given.b), at(given.a)), given.isChanged) << given.a;
    }
    EXPECT_EQ(getSecondsUntilNextDayChange(at("2024/01/31 03:59:59")), 1);
    // At the change itself a full day is left, not zero.
    EXPECT_EQ(getSecondsUntilNextDayChange(at("2024/01/31 04:00:00")), 86'400);
}

TEST_F(GameDays, HaveThreeBeginnings) {
    EXPECT_EQ(getTodaySecond(), at("2024/01/31 00:00:00"));
    EXPECT_EQ(getTodayEventTime(), at("2024/01/31 12:00:00"));
    // Before noon the event day is still the one that began yesterday.
    Clock::hold(at("2024/01/31 11:00:00") * 1'000'000);
    EXPECT_EQ(getTodayEventTime(), at("2024/01/30 12:00:00"));
    EXPECT_TRUE(isTodayEventTime(at("2024/01/30 12:00:00")));
    EXPECT_FALSE(isToday(at("2024/01/30 12:00:00")));
}

TEST_F(GameDays, UnpackTheMasterDatasDates) {
    // With a date, time 0 means the whole day, so the end is 23:59:59; another time makes start
    // and end the same moment. Without a date the held day is used.
    const struct {
        int date;
        int time;
        int dayOfWeek;
        const char* start;
        const char* end;
    } kCases[] = {
        {20240229, 123456, -1, "2024/02/29 12:34:56", "2024/02/29 12:34:56"},
        {20240229, 0, -1, "2024/02/29 00:00:00", "2024/02/29 23:59:59"},
        {0, 0, 3, "2024/01/31 00:00:00", "2024/01/31 23:59:59"},
        {0, 0, 0, "2024/01/31 00:00:00", "2024/01/31 23:59:59"},
        {0, 10000, -1, "2024/01/31 01:00:00", "2024/01/31 01:00:00"},
    };
    for (const auto& given : kCases) {
        EXPECT_EQ(scheduleStart(given.date, given.time, given.dayOfWeek), at(given.start));
        EXPECT_EQ(scheduleFinish(given.date, given.time, given.dayOfWeek), at(given.end));
    }
    // Neither date, time nor weekday is given, so there is no moment: -1.
    EXPECT_EQ(scheduleFinish(0, 0, -1), -1);
    EXPECT_EQ(scheduleStart(0, 0, -1), -1);
    EXPECT_EQ(packedMoment(20240229, -1), -1);
    // 12 * 3600 + 34 * 60 + 56.
    EXPECT_EQ(packedSeconds(123456), 45'296);
    EXPECT_EQ(packedDate(at("2024/01/05 00:00:00")), 20240105);
    EXPECT_EQ(packedDate(at("2024/01/05 00:00:00") - 1), 20240104);
    // An integer has no leading zero, so 04:05:06 is 40506.
    EXPECT_EQ(packedTime(at("2024/01/05 04:05:06")), 40506);
}

}  // namespace
