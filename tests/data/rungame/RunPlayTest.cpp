/*
 * Checks that a run starts even if the reply to its last request is cut off, since the right to
 * play has been spent by then.
 */
#include "data/rungame/RunPlay.h"

#include "tests/kit/NewPlayer.h"

namespace {

struct RunPlayTest : NewPlayer {};

// It is paid for by then.
TEST_F(RunPlayTest, aRunBeginsThoughItsLastReplyCantBeRead) {
    server.answer("/run_games/start", {.body = R"({"user_run_game_id":5})"});
    server.answer("/run_games/execute", {.body = R"({"stam)"});
    RunPlay& play = RunPlay::getInstance();
    play.stage = 2;
    play.rights = 3;
    RunPlay::Way way = RunPlay::Way::Home;
    runToEnd([&](const AsyncCallback& done) {
        play.begin(agent, [&way, done](RZHttpAgent& same, RunPlay::Way decided) {
            way = decided;
            // Reports success whatever was decided, just to end the wait; the decision itself is
            // checked through way.
            done(same, ASYNC_RESULT_SUCCESS);
        });
    });
    EXPECT_EQ(way, RunPlay::Way::On);
    EXPECT_EQ(play.rights, 2);
    AccountCache::emptyAll();
}

}  // namespace
