/*
 * Confirms a stamina recovery, checks that it is requested from the server exactly once, and
 * follows the last button to the gacha screen.
 */
#include "scenes/shop/StaminaRecoverScene.h"

#include "scenes/gacha/SelectableBarScene.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct StaminaRecoverSceneTest : FrameTest {
    StaminaRecoverSceneTest() { addSampleRows(); }
};

TEST_F(StaminaRecoverSceneTest, PaysOnceAndLeadsToTheGachas) {
    // Takes out the requests made so far, so that the count below covers this screen alone.
    server.takePaths();
    show(new StaminaRecoverScene);
    phone.run(1);
    lookTidy("stamina-screen");
    EXPECT_TRUE(isShown("スタミナ回復"));
    tap("はい");
    ASSERT_TRUE(comesToShow("スタミナを回復しました", 0.5));
    EXPECT_EQ(std::ranges::count(server.takePaths(), "POST /stamina_recoveries/execute"), 1);
    tap("ＯＫ");
    EXPECT_TRUE(phone.runUntil([] { return RZScene<SelectableBarScene>::current(); }, 20));
}

}  // namespace
