/*
 * Measures 600 frames of the fast run and demands that nearly all of them keep the limit.
 */
#include <gtest/gtest.h>

#include "tests/kit/Stage.h"
#include "tests/scenes/rungame/FastRun.h"

namespace {

TEST(RunViewTest, keepsSixtyFramesASecondAtItsFullest) {
    const Stage stage;
    FastRun fast;
    engine::GLView::instance().setUnseen(true);
    std::vector<double> times(600);
    std::ranges::generate(times, [&fast] { return fast.frame(); });
    engine::GLView::instance().setUnseen(false);
    EXPECT_GT(fast.mostThings, 5u);
    EXPECT_GT(fast.blows, 0);
    // Now and then the machine itself takes longer.
    constexpr size_t kOdd = 30;
    // Puts the time with the index 570 of 600 where sorting would put it. The 571 shortest must
    // keep the limit; the other 29 may exceed it.
    std::ranges::nth_element(times, times.end() - kOdd);
    EXPECT_LT(*(times.end() - kOdd), FastRun::MOST_MILLISECONDS);
}

}  // namespace
