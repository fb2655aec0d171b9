/*
 * Plays whole runs step by step without a screen and checks falls, jumps, strikes, points and
 * time. A Player feeds Run one fixed step after another, with a tap on chosen steps, and collects
 * the events with the step at which they came. As a run depends only on its course, its seed and
 * its taps, exact steps and scores can be expected. Some tests change the built-in course first,
 * to bring up one kind of obstacle alone.
 */
#include "data/rungame/Run.h"

#include <gtest/gtest.h>

#include <set>

namespace {

constexpr double kStep = 1.0 / 60;

RunCourse builtInCourse() {
    return RunCourse::load(0, [](int) { return true; });
}

// Counts steps from 1 on.
class Player {
public:
    // The course is taken by value, so a test can start several players from the same one.
    explicit Player(RunCourse course = builtInCourse(), uint32_t seed = 1)
        : run(std::move(course), seed) {}

    // Goes on up to the given step, counted from the start of the run and not from the last call.
    // Steps already played are not repeated, so taps in the past have no effect. It stops early
    // when the run is over.
    void playTo(int step, const std::set<int>& taps = {}) {
        while (m_step < step && !run.isOver()) {
            run.step(kStep, taps.contains(++m_step));
            for (const RunEvent& event : run.events()) {
                events.emplace_back(m_step, event);
            }
        }
    }
    int count(RunEvent::Kind kind) const {
        return static_cast<int>(std::ranges::count_if(
            events, [kind](const auto& each) { return each.second.kind == kind; }));
    }
    int step() const { return m_step; }

    Run run;
    std::vector<std::pair<int, RunEvent>> events;

private:
    int m_step = 0;
};

}  // namespace

TEST(RunTest, whoNeverTapsFallsIntoEachHole) {
    Player player;
    player.playTo(1);
    const RunField& field = player.run.field();
    ASSERT_EQ(1u, field.enemies.size());
    EXPECT_NEAR(673.5, field.enemies[0].place.x, 0.1);
    EXPECT_NEAR(234.1, field.enemies[0].place.y, 0.1);
    EXPECT_NEAR(571.1, field.holes[0].place.x, 0.1);
    EXPECT_NEAR(519.9, field.items[0].place.x, 0.1);
    EXPECT_NEAR(277.2, field.items[0].place.y, 0.1);

    player.playTo(153);
    EXPECT_TRUE(player.events.empty());
    player.playTo(154);
    EXPECT_EQ(1, player.count(RunEvent::Fallen));
    // 154 steps are 2.57 seconds; the fall adds two more.
    EXPECT_NEAR(4.57, field.time, 0.01);

    player.playTo(10000);
    // About 47 seconds of play: each fall takes time away, so nine of them end the run early.
    EXPECT_NEAR(2810, player.step(), 10);
    EXPECT_EQ(9, player.count(RunEvent::Fallen));
    EXPECT_EQ(0, player.run.result().score);
    EXPECT_EQ(9u, player.run.result().patterns.size());
}

// The server counts so, too.
TEST(RunTest, raisesABlowWithoutLosingAPoint) {
    RunCourse course = builtInCourse();
    for (RunCourse::Enemy& enemy : course.enemies) {
        enemy.rate = 1.3f;
    }
    Player player(course);
    player.playTo(204, {140, 164, 204});
    ASSERT_EQ(RunEvent::Struck, player.events.back().second.kind);
    // A perfect strike gives 500, and 500 * 1.3 is 650. As a float 1.3 is slightly too small, so
    // cutting off the product could give 649.
    EXPECT_EQ(650, player.events.back().second.points);
}

TEST(RunTest, jumpsOverTheHoleTakesTheCoinAndStrikes) {
    // The first tap comes before step 154, where a run without taps falls. The last one is the
    // strike.
    const std::set<int> taps{140, 164, 204};
    Player player;
    player.playTo(203, taps);
    EXPECT_EQ(200, player.run.field().score);
    EXPECT_EQ(125, player.run.field().runner.place.y);
    player.playTo(204, taps);
    ASSERT_EQ(RunEvent::Struck, player.events.back().second.kind);
    EXPECT_EQ(RunEvent::Perfect, player.events.back().second.judgement);
    // 200 for the coin and 500 for the perfect strike.
    EXPECT_EQ(700, player.run.result().score);
    EXPECT_EQ(1, player.run.result().combo);

    const float strip = player.run.field().strip.x;
    player.playTo(207, taps);
    // The course rests for the three steps after the strike and moves again on step 208.
    EXPECT_EQ(strip, player.run.field().strip.x) << "all stands still for a moment";
    player.playTo(208, taps);
    EXPECT_GT(strip, player.run.field().strip.x);
}

TEST(RunTest, aJumpIsSixtyEightPointsHigh) {
    Player player;
    // The tap on step 1 is passed each time, but counts only in this first call. The runner is at
    // the top after 16 steps and back on the ground, at 125, by step 34.
    player.playTo(16, {1});
    EXPECT_NEAR(68, player.run.field().runner.place.y - 125, 0.5);
    player.playTo(32, {1});
    EXPECT_LT(125, player.run.field().runner.place.y);
    player.playTo(34, {1});
    EXPECT_EQ(125, player.run.field().runner.place.y);
}

// The later the strike, the more points.
TEST(RunTest, judgesByThePicturesThatWereLeft) {
    const std::pair<int, int> kPoints[] = {{5, 500},  {6, 400},  {8, 350}, {10, 300},
                                           {11, 200}, {13, 150}, {15, 100}};
    RunCourse course = builtInCourse();
    // Leaves only an enemy in the first group, so no hole or item disturbs the approach.
    course.groups[0].parts = {{4, 1, 1001}};
    for (const auto& [frames, points] : kPoints) {
        Player player(course);
        // The distance less 16, divided by 2.955 and cut to a whole number: 31 gives 15 / 2.955 =
        // 5.08, so 5.
        const auto left = [&player] {
            const RunField& field = player.run.field();
            return static_cast<int>((field.enemies[0].place.distanceTo(field.runner.place) - 16) /
                                    (0.9850314f * 3));
        };
        player.playTo(1);
        // Stops at the first step with no more than the wanted number left; the tap follows on the
        // very next step.
        while (left() > frames) {
            player.playTo(player.step() + 1);
        }
        player.playTo(player.step() + 1, {player.step() + 1});
        EXPECT_EQ(points, player.run.result().score) << frames;
    }
}

TEST(RunTest, aBossLeadsToTheNextPartOfTheCourse) {
    RunCourse course = builtInCourse();
    course.groups[0].parts = {{4, 1, 1001}};
    course.groups[2].parts = {{4, 1, 1002}};
    Player player(course);
    // Taps whenever the first enemy is closer than 30, until the boss has raised the difficulty.
    // The limit of 2000 steps keeps a failing test from looping forever.
    while (player.run.field().difficulty == 1 && player.step() < 2000) {
        const RunField& field = player.run.field();
        const bool isNear =
            !field.enemies.empty() && field.enemies[0].place.distanceTo(field.runner.place) < 30;
        player.playTo(player.step() + 1, isNear ? std::set{player.step() + 1} : std::set<int>());
    }
    EXPECT_EQ(2, player.run.field().difficulty);
    EXPECT_EQ((std::vector<int64_t>{1, 1, 5}), player.run.result().patterns);
    // 500 + 500 + 2 * 500, so all three strikes have to be perfect.
    EXPECT_EQ(2000, player.run.result().score) << "two enemies, and a boss that counts twice";
}

TEST(RunTest, meatGivesTimeBackButNeverMoreThanWasPlayed) {
    RunCourse course = builtInCourse();
    course.groups[0].parts = {{1, 1, RunCourse::Meat}};
    Player player(course);
    while (player.count(RunEvent::Taken) == 0 && player.step() < 1000) {
        player.playTo(player.step() + 1);
    }
    EXPECT_EQ(1, player.count(RunEvent::Taken));
    // The meat is reached early and would give back more time than has passed, so the time stops
    // at 0 instead of going below it.
    EXPECT_EQ(0, player.run.field().time);
    EXPECT_EQ(0, player.run.field().score);
}

TEST(RunTest, theSameTapsGiveTheSameRun) {
    const auto play = [](uint32_t seed) {
        RunCourse course = builtInCourse();
        // Adds a pattern to choose from, so that the seed can make a difference.
        course.patterns.push_back({8, {1, 2, 3}, 0, 0, 7, {5}, 3});
        Player player(course, seed);
        std::set<int> taps;
        // Taps on steps 7, 30, 53 and so on, without regard to what is coming, so the run has hits
        // and misses alike.
        for (int step = 7; step < 6000; step += 23) {
            taps.insert(step);
        }
        player.playTo(6000, taps);
        EXPECT_TRUE(player.run.isOver());
        return player.run.result();
    };
    const RunResult first = play(5);
    EXPECT_EQ(first.patterns, play(5).patterns);
    EXPECT_EQ(first.score, play(5).score);
    EXPECT_NE(first.patterns, play(6).patterns);
}

// What the master data may say by mistake.
TEST(RunTest, oddCoursesStillEnd) {
    // Sets zeros, a great range wider by one than the perfect one, a pattern without weight and a
    // span for meat that is empty. The run must still be over within 6000 steps, which is 100
    // seconds, and must not pile up enemies.
    RunCourse course = builtInCourse();
    course.speedUpScore = 0;
    course.pause = 0;
    course.greatFrames = course.perfectFrames + 1;
    course.patterns[0].weight = 0;
    course.patterns[0].groups = {1, 77};
    course.meatUntil = course.meatAfter;
    Player player(course);
    player.playTo(6000, {300, 400, 500});
    EXPECT_TRUE(player.run.isOver());
    EXPECT_GT(100u, player.run.field().enemies.size());
}
