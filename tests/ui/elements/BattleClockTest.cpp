/*
 * Feeds a clock of 45 ticks a second with frame times and counts the ticks it gives out.
 */
#include "ui/elements/BattleClock.h"

namespace {

// Takes ticks until none is due, since one long frame can owe several.
int ticksOf(BattleClock& clock, float frame, int frames) {
    int ticks = 0;
    for (int i = 0; i < frames; ++i) {
        clock.addFrame(frame);
        while (clock.takeTick()) {
            ++ticks;
        }
    }
    return ticks;
}

TEST(BattleClockTest, RunsTheSameNumberOfTicksAtEveryFrameRate) {
    for (const int rate : {10, 30, 45, 60, 90, 144}) {
        SCOPED_TRACE(rate);
        BattleClock clock(45);
        // 45 ticks for 20 seconds make 900, give or take one for rounding.
        EXPECT_NEAR(ticksOf(clock, 1.0f / rate, rate * 20), 900, 1);
    }
}

TEST(BattleClockTest, CountsAnAbsenceAsOneSecondAndDropsWhatIsNotWanted) {
    BattleClock clock(45);
    EXPECT_EQ(ticksOf(clock, 600, 1), 45);
    EXPECT_EQ(ticksOf(clock, -5, 1), 0);
    // Half a second owes 22 ticks; one is taken, the others dropped.
    clock.addFrame(0.5f);
    EXPECT_TRUE(clock.takeTick());
    clock.dropRest();
    EXPECT_FALSE(clock.takeTick());
}

}  // namespace
