#include <gmock/gmock.h>

#include "app/Screens.h"
#include "tests/kit/ExpectedErrors.h"

namespace {

// Tests put screens of their own in the place of the game's, which the next one finds again.
class ScreensOfTheGame : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { registerScreens(); }
};

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    watchErrors();
    testing::UnitTest::GetInstance()->listeners().Append(new ScreensOfTheGame);
    return RUN_ALL_TESTS();
}
