#include <gtest/gtest.h>

#include <cstdlib>

#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/LTTagTimer.h"
#include "framework/core/ResultCode.h"

using lussetBase::util::LTDateTime;
using lussetBase::util::LTTagTimer;

namespace {

class DateTest : public testing::Test {
protected:
    // Wherever the device is, the game's dates stay the server's.
    DateTest() { setZone("America/New_York"); }
    ~DateTest() override {
        LTDateTime::setTimeDiff("+0900");
        unsetenv("TZ");
        tzset();
    }
    static void setZone(const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
    }
};

TEST_F(DateTest, showsMomentsAtTheServersOffset) {
    const LTDateTime start(int64_t{0});
    EXPECT_EQ(start.toString(), "1970/01/01 09:00:00");
    EXPECT_EQ(start.wday(), 4);
    EXPECT_EQ(start.asUTC().toString(), "1970/01/01 00:00:00");
    EXPECT_EQ(start.asUTC(), start);
    EXPECT_EQ(start.asUTC().midnight(), start);
    EXPECT_EQ(start.midnight().toString(), "1970/01/01 00:00:00");
    EXPECT_EQ(LTDateTime(int64_t{0}, -5 * 3600).toString(), "1970/01/01 00:00:00");
    EXPECT_EQ(LTDateTime(INT64_MAX).year(), 9999);
    EXPECT_EQ(LTDateTime(INT64_MIN).year(), 1970);
    EXPECT_LT(start, LTDateTime(int64_t{1}, 0));

    Clock::hold(1'704'034'800'000'000);
    EXPECT_EQ(LTDateTime().toString(), "2024/01/01 00:00:00");
    Clock::release();
}

TEST_F(DateTest, findsTheMomentOfCalendarFields) {
    EXPECT_EQ(LTDateTime(2024, 1, 1, 0, 0, 0).timeStamp(), 1704034800);
    EXPECT_EQ(LTDateTime(2024, 7, 1, 0, 0, 0).timeStamp(), 1719759600);
    EXPECT_EQ(LTDateTime(2024, 2, 31, 0, 0, 0).toString(), "2024/03/02 00:00:00");
}

TEST_F(DateTest, readsOnlyWholeDates) {
    const std::pair<const char*, int64_t> cases[] = {
        {"2024/01/01 00:00:00", 1704034800},
        {"2024/1/1 ::5", 1704034805},
        {"1999/01/01 00:00:00", 915116400},
        {"1969/12/31 23:59:59", 0},
        {"2024/13/01 00:00:00", 0},
        {"2024/01/01 24:00:00", 0},
        {"2024/01/01 00:00:00x", 0},
        {"2024/01/01 00:00", 0},
        {"2024/01/01", 0},
        {"02024/01/01 00:00:00", 0},
        {"2024/-1/01 00:00:00", 0},
        {"", 0},
    };
    for (const auto& [text, timeStamp] : cases) {
        EXPECT_EQ(LTDateTime(std::string(text)).timeStamp(), timeStamp) << text;
    }
}

TEST_F(DateTest, changesItsOffsetOnlyForAValidText) {
    EXPECT_EQ(LTDateTime::getTimeDiffSeconds(), 32400);
    for (const char* text : {"+2400", "0900", "+09:0", "+0960", "", "+09000", "+ 900", "+-900"}) {
        EXPECT_EQ(LTDateTime::setTimeDiff(text), LT_FAILURE) << text;
    }
    EXPECT_EQ(LTDateTime::getTimeDiffString(), "+0900");
    EXPECT_EQ(LTDateTime::setTimeDiff("-0330"), LT_SUCCESS);
    EXPECT_EQ(LTDateTime::getTimeDiffSeconds(), -12600);
    EXPECT_EQ(LTDateTime::getTimeDiffString(), "-0330");
}

TEST_F(DateTest, followsTheDeviceWhenAsked) {
    const LTDateTime summer(2024, 7, 1, 12, 0, 0);
    EXPECT_EQ(summer.asDeviceLocale().toString(), "2024/06/30 23:00:00");
    setZone("Asia/Kolkata");
    EXPECT_EQ(LTDateTime::setTimeDiff(nullptr), LT_SUCCESS);
    EXPECT_EQ(LTDateTime::getTimeDiffString(), "+0530");
}

TEST(TagTimerTest, chargesTheInnermostSection) {
    Clock::hold(0);
    LTTagTimer timer;
    timer.start(1);
    Clock::advance(1'000);
    timer.start(7);
    Clock::advance(10'000);
    timer.stop();
    Clock::advance(2'000);
    timer.stop();
    Clock::advance(4'000);
    timer.stop();
    EXPECT_DOUBLE_EQ(timer.getLog(1), 3);
    EXPECT_DOUBLE_EQ(timer.getLog(7), 0);
    timer.cleanup();
    EXPECT_DOUBLE_EQ(timer.getLog(1), 0);
    EXPECT_DOUBLE_EQ(timer.getLogMax(1), 3);
    EXPECT_DOUBLE_EQ(timer.getLogAverage(1), 0.3);
    for (int i = 0; i < 10; ++i) {
        timer.cleanup();
    }
    EXPECT_DOUBLE_EQ(timer.getLogMax(1), 0);
    Clock::release();
}

}  // namespace
