#include "framework/core/Clock.h"

#include <gtest/gtest.h>

namespace {

TEST(ClockTest, standsWhileHeld) {
    Clock::hold(5'000'000);
    const int64_t start = Clock::monotonicMicroseconds();
    Clock::advance(1'500'000);
    EXPECT_EQ(Clock::wallSeconds(), 6);
    EXPECT_EQ(Clock::monotonicMicroseconds() - start, 1'500'000);
    Clock::release();
    EXPECT_GT(Clock::wallSeconds(), 1'700'000'000);
    EXPECT_GE(Clock::monotonicMicroseconds() - start, 1'500'000);
}

}  // namespace
