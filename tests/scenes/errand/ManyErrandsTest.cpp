#include "tests/kit/BestSeconds.h"
#include "tests/kit/ManyErrands.h"

#include "tests/ui/frame/FrameTest.h"

namespace {

using ManyErrandsTest = FrameTest;

// Neither the tables nor the rows are gone through anew for each of them.
TEST_F(ManyErrandsTest, takeNoLongerEachThanAFew) {
    constexpr int kFew = 100;
    constexpr int kTimes = 10;
    addManyErrands(kFew);
    const double few = bestSeconds(openManyErrands);
    addManyErrands(kFew * (kTimes - 1), kFew + 1);
    // Going through all for each would take kTimes as long once more.
    EXPECT_LT(bestSeconds(openManyErrands), 5 * kTimes * few);
}

}  // namespace
