#include "tests/kit/ManyErrands.h"

#include <ctime>

#include "tests/ui/frame/FrameTest.h"

namespace {

struct ManyErrandsTest : FrameTest {
    // The best of some tries: other programs take the processor's memory away.
    static double secondsToOpen() {
        constexpr int kTries = 5;
        double best = 1;
        for (int i = 0; i < kTries; ++i) {
            const std::clock_t start = std::clock();
            openManyErrands();
            best = std::min(best, static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
        }
        return best;
    }
};

// Neither the tables nor the rows are gone through anew for each of them.
TEST_F(ManyErrandsTest, takeNoLongerEachThanAFew) {
    constexpr int kFew = 100;
    constexpr int kTimes = 10;
    addManyErrands(kFew);
    const double few = secondsToOpen();
    addManyErrands(kFew * (kTimes - 1), kFew + 1);
    // Going through all for each would take kTimes as long once more.
    EXPECT_LT(secondsToOpen(), 5 * kTimes * few);
}

}  // namespace
