/*
 * Plays the run game from the home screen to its result, once to the end and once cut off by the
 * end of the process. Runner adds the steps to Player, and they build on each other: opensRun
 * reaches the top page, starts begins a run, and runsUntil plays it frame by frame, tapping when
 * shouldTap finds something near in the live RunField. The tests then compare the field with
 * RunPlay, which keeps the rights and the best score.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "data/rungame/RunPlay.h"
#include "phone/Screen.h"
#include "scenes/rungame/RunGameScene.h"
#include "scenes/rungame/RunScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/road/Player.h"
#include "text/common.h"
#include "text/rungame.h"
#include "text/rungame_top.h"

namespace {

using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;

constexpr float kFrame = 1.0f / 60;

// Somebody who runs by taps alone.
struct Runner : Player {
    explicit Runner(const std::string& device) : Player(device, 640, 960, "veteran") {}

    // By the events of the home screen.
    bool opensRun() {
        if (!comesHome()) {
            return false;
        }
        phone.run(3);
        tap(262, 190, 2);
        phone.tap(262, 152);
        return waitFor([] { return RZScene<RunGameScene>::current(); });
    }
    // The tap is part of the question: whenever goesOnUntil asks, it taps once more and then looks
    // whether the run has begun.
    bool starts() {
        return goesOnUntil([this] {
            tap(160, 85, 0.3);
            return isRunning();
        });
    }
    static bool isRunning() {
        const auto* const scene = RZScene<RunScene>::current();
        return scene && scene->isRunning();
    }
    // Needs a current RunScene, since the pointer isn't checked. The reference is good only as
    // long as that scene lives.
    static const RunField& field() { return RZScene<RunScene>::current()->getRun().field(); }

    // Ends at the mark, at the end of the run or after 5400 frames, which are 90 seconds of play.
    // The mark is asked once more after the loop, even if the run is over, so a mark that reads
    // field() needs the scene to be there still. Without isAwake the runner never taps.
    bool runsUntil(const std::function<bool()>& mark, bool isAwake = true) {
        constexpr int kMostFrames = 90 * 60;
        for (int i = 0; i < kMostFrames && !mark() && isRunning(); ++i) {
            if (isAwake && shouldTap()) {
                phone.tap(160, 240);
            }
            phone.run(kFrame);
        }
        return mark();
    }
    static bool shouldTap() {
        constexpr float kClose = 45;
        const RunField& run = field();
        const float x = run.runner.place.x;
        const bool isOnGround = run.runner.place.y <= 125;
        const auto isClose = [&](const RunField::Enemy& enemy) {
            // Only enemies at the runner's own height count: those on the ground while he is on
            // it, those in the air while he is off it.
            return enemy.isInAir() != isOnGround && enemy.place.x > x &&
                   enemy.place.distanceTo(run.runner.place) < kClose;
        };
        return std::ranges::any_of(run.enemies, isClose) ||
               (isOnGround && std::ranges::any_of(run.holes, [&](const RunField::Hole& hole) {
                    // Distance to the near edge of the hole, taken as 72.5 or 22.5 before its
                    // place. With a narrow hole at 300, a runner at 250 is 27.5 away and waits, at
                    // 265 he is 12.5 away and jumps, and at 280 the edge is behind him.
                    const float edge = hole.place.x - x - (hole.isWide ? 72.5f : 22.5f);
                    return edge > 0 && edge < 20;
                }));
    }
};

TEST(RunRoad, LeadsFromHomeToABetterScore) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Runner player(device.path());
        ASSERT_TRUE(player.opensRun());
        player.phone.run(3);
        player.look("run-road-help");
        player.tap("閉じる", 2);
        player.look("run-road-top");
        player.tap(38, 85, 2);
        player.look("run-road-rewards");
        player.goBack(2);
        // Drops the requests up to here; the count of finished runs at the end starts from this
        // point.
        player.takeRequests();
        ASSERT_TRUE(player.starts());
        EXPECT_EQ(RunPlay::MOST_RIGHTS - 1, RunPlay::getInstance().rights);

        using Pose = RunField::Pose;
        // The inner lambda copies the pose, because it is called after the outer one has returned.
        const auto isSeen = [](Pose pose) {
            return [pose] { return Runner::field().runner.pose == pose; };
        };
        // Asleep, so that nothing keeps him from falling.
        EXPECT_TRUE(player.runsUntil(isSeen(Pose::Fallen), false));
        player.phone.run(0.1f);
        player.look("run-road-fall");
        EXPECT_TRUE(player.runsUntil([] { return Runner::field().combo > 0; }));
        player.phone.run(0.05f);
        player.look("run-road-strike");
        EXPECT_TRUE(player.runsUntil(isSeen(Pose::Jump)));
        player.phone.run(0.15f);
        player.look("run-road-jump");

        player.goBack();
        player.look("run-road-pause");
        // The time of the field must stand still during a pause, to the last digit.
        const double time = Runner::field().time;
        player.phone.run(2);
        EXPECT_EQ(time, Runner::field().time);
        ASSERT_TRUE(tapText(player.phone, rzresource::rungame::PAUSE_MENU_RETURN));
        ASSERT_TRUE(player.waitFor(Runner::isRunning));

        // Who stays awake finds meat and may run on for minutes.
        player.runsUntil([] { return false; }, false);
        // The mark above is never met, so only this tells a run that has ended from one that
        // reached the limit of frames.
        ASSERT_FALSE(Runner::isRunning());
        // Read while the RunScene is still there; the shared text and the best score are held
        // against it.
        const int score = Runner::field().score;
        ASSERT_TRUE(player.comesToShow(rzresource::rungame::RESULT_MENU_RETURN, 1));
        player.look("run-road-result");
        player.phone.takeRecord();
        player.tap(rzresource::rungame::RESULT_MENU_SHARE, 0.5);
        // AllOf within Contains asks for a single record that has all three parts.
        EXPECT_THAT(player.phone.takeRecord(),
                    Contains(AllOf(HasSubstr("share"), HasSubstr(std::to_string(score)),
                                   HasSubstr("rungame_result_screen_shot.png"))));
        EXPECT_GT(score, 0);
        EXPECT_EQ(score, RunPlay::getInstance().getBest());
        ASSERT_TRUE(tapText(player.phone, rzresource::rungame::RESULT_MENU_RETURN));
        ASSERT_TRUE(player.waitFor([] { return RZScene<RunGameScene>::current(); }));
        player.phone.run(2);
        player.look("run-road-top-again");
        // A run played to its end doesn't count as lost, and it is reported just once.
        EXPECT_FALSE(RunPlay::getInstance().wasLost());
        EXPECT_EQ(score, RunPlay::getInstance().getBest());
        EXPECT_THAT(player.takeRequests(), Contains("POST /run_games/finish").Times(1));
    });
}

// The right is spent; the player hears of it once.
TEST(RunRoad, TellsOfARunThatEndedWithTheGame) {
    const DeviceFolder device;
    // The process ends in the middle of the run, so only what was stored by then reaches the next
    // start.
    inKilledProcess<Runner>(device.path(), [&](Runner& player) {
        ASSERT_TRUE(player.opensRun());
        player.phone.run(3);
        tapText(player.phone, "閉じる");
        ASSERT_TRUE(player.starts());
    });
    inOwnProcess([&] {
        Runner player(device.path());
        ASSERT_TRUE(player.opensRun());
        ASSERT_TRUE(player.comesToShow(rzresource::rungame_top::STAMINA_LOST_TEXT, 1));
        player.look("run-road-lost");
        // The right stays spent after the restart.
        EXPECT_EQ(RunPlay::MOST_RIGHTS - 1, RunPlay::getInstance().rights);
        ASSERT_TRUE(tapText(player.phone, rzresource::common::OK_STR));
        EXPECT_FALSE(RunPlay::getInstance().wasLost());
    });
}

}  // namespace
