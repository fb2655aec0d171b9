#include "tests/kit/ManyErrands.h"

#include <ctime>

#include "tests/ui/frame/FrameTest.h"

namespace {

struct ManyErrandsTest : FrameTest {
    static double secondsToOpen(int times) {
        const std::clock_t start = std::clock();
        for (int i = 0; i < times; ++i) {
            openManyErrands();
        }
        return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    }
};

// Neither the tables nor the rows are gone through anew for each of them.
TEST_F(ManyErrandsTest, takeNoLongerEachThanAFew) {
    constexpr int kFew = 100;
    constexpr int kTimes = 10;
    addManyErrands(kFew);
    openManyErrands();
    const double few = secondsToOpen(kTimes);
    addManyErrands(kFew * (kTimes - 1), kFew + 1);
    openManyErrands();
    EXPECT_LT(secondsToOpen(1), 3 * few);
}

}  // namespace
