/*
 * Checks that a scrolling background holds up the battle only until it has stopped, and which
 * shakes repeat.
 */
#include "battle/elements/Scenery.h"

#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

TEST(SceneryTest, TheBattleWaitsWhileItScrolls) {
    BattleRun run;
    run.elements->add<Scenery>();
    const auto scrolls = [&run] { return run.waits->any({Wait::Scroll}); };
    run.tick();
    EXPECT_FALSE(scrolls());
    // The wait is there after the first tick that follows and gone after the second.
    run.events->send(SetBGScroll{1, 2});
    run.tick();
    EXPECT_TRUE(scrolls());
    run.tick();
    EXPECT_FALSE(scrolls());
}

TEST(SceneryTest, AShakeWithoutAPauseComesOnce) {
    EXPECT_FALSE(shakeOf({.type = 1, .frame = 20}, true).repeats);
    // Either a pause or a list of several frames makes it repeat.
    EXPECT_TRUE(shakeOf({.type = 1, .frame = 20, .intervalFrame = 40}, true).repeats);
    EXPECT_TRUE(shakeOf({.type = 1, .frames = {20, 30}}, true).repeats);
}

}  // namespace
}  // namespace Quest
