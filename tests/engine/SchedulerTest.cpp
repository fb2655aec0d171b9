/*
 * Checks when the scheduler calls its targets, in which order, and how long it keeps them. Nothing
 * here waits for real time: pass() hands the scheduler a frame length, and a Target notes each
 * call in a list of times or in a string of letters. The scheduler is a single shared instance, so
 * the fixture resets it after each test. Many expectations rest on one rule: the first pass of a
 * timer with a wait only starts its clock.
 */
#include "engine/Scheduler.h"

#include <gmock/gmock.h>

#include "engine/Node.h"
#include "framework/core/WeakPointer.h"

using namespace engine;
using testing::ElementsAre;
using testing::Pointwise;

namespace {

constexpr float kFrame = 1.0f / 60;

// The string and the count of ended targets are shared by all targets. The fixture clears the
// string, but the count runs on through the tests, so it has to be compared with a value taken
// beforehand.
class Target : public Object {
public:
    ~Target() override { ++ended; }
    void update(float) override {
        order += name;
        run();
    }
    void tick(float dt) {
        calls.push_back(dt);
        run();
    }
    void tock(float) { order += 'o'; }
    void run() {
        if (onCall) {
            onCall();
        }
    }

    char name = 'a';
    std::vector<float> calls;
    std::function<void()> onCall;
    static inline std::string order;
    static inline int ended = 0;
};

class SchedulerTest : public testing::Test {
protected:
    SchedulerTest() { Target::order.clear(); }
    ~SchedulerTest() override { scheduler.reset(); }

    void pass(int count = 1, float dt = kFrame) {
        for (int i = 0; i < count; ++i) {
            scheduler.step(dt);
        }
    }

    Scheduler& scheduler = Scheduler::instance();
    Ref<Target> target = Ref<Target>::adopt(new Target());
};

}  // namespace

TEST_F(SchedulerTest, UpdatesGoByPriority) {
    std::vector<Ref<Target>> targets;
    // The first element spells out std::pair because the type of the list is deduced from it.
    // Equal priorities keep the order of scheduling, so c comes before d.
    for (const auto& [name, priority] : {std::pair('c', 1), {'a', -1}, {'d', 1}, {'b', 0}}) {
        targets.push_back(Ref<Target>::adopt(new Target()));
        targets.back()->name = name;
        scheduler.scheduleUpdate(targets.back(), priority);
    }
    pass();
    EXPECT_EQ(Target::order, "abcd");
    // Scheduling a again moves it from priority -1 to 2 and does not add a second entry, so the
    // second pass reads bcda.
    scheduler.scheduleUpdate(targets[1], 2);
    pass();
    EXPECT_EQ(Target::order, "abcdbcda");
}

TEST_F(SchedulerTest, CallsComeWhenTheirTimeHasPassed) {
    // An interval of 0.05 s is three frames after the starting pass, hence 4 and 7. With 0.02 s
    // two frames are needed, and the surplus of 0.013 s is dropped: kept, it would bring the
    // second call in pass 4, not 5. A delay takes the place of the first interval, and repeat
    // counts the calls after the first.
    const struct {
        const char* what;
        float interval;
        int repeat;
        float delay;
        std::vector<int> passes;  // in which the callback came
    } cases[] = {
        {"every frame", 0, Scheduler::kForever, 0, {1, 2, 3, 4, 5, 6, 7, 8}},
        {"each sixtieth", kFrame, Scheduler::kForever, 0, {2, 3, 4, 5, 6, 7, 8}},
        {"every third frame", 0.05f, Scheduler::kForever, 0, {4, 7}},
        {"every other frame, as frames are", 0.02f, Scheduler::kForever, 0, {3, 5, 7}},
        {"twice in all", kFrame, 1, 0, {2, 3}},
        {"after a delay", kFrame, 1, 0.05f, {4, 5}},
        {"once, in the next pass", 0, 0, 0, {1}},
        {"once, later", 0, 0, 0.05f, {4}},
    };
    for (const auto& [what, interval, repeat, delay, passes] : cases) {
        scheduler.schedule(target, {target.get(), &Target::tick}, interval, repeat, delay);
        std::vector<int> seen;
        for (int number = 1; number <= 8; ++number) {
            target->calls.clear();
            pass();
            // Adds the pass number once per call, so two calls in one pass would show as a double
            // entry.
            seen.insert(seen.end(), target->calls.size(), number);
        }
        EXPECT_EQ(seen, passes) << what;
        scheduler.unscheduleAll(target);
    }
}

TEST_F(SchedulerTest, FrameTimersCountFramesThatAreAHairShort) {
    scheduler.schedule(target.get(), &Target::tick, kFrame);
    // 0.016 s is less than a sixtieth, yet each pass after the first has to bring a call; strict
    // counting would bring one only every other pass.
    pass(11, 0.016f);
    EXPECT_EQ(target->calls.size(), 10u);
}

TEST_F(SchedulerTest, ALongFrameBringsOneCallWithAllItsTime) {
    scheduler.schedule(target.get(), &Target::tick, 0.1f);
    // These 5 seconds only start the clock and are not counted. The next 0.5 s would hold five
    // intervals but bring one call, which is told the whole time.
    pass(1, 5);
    pass(1, 0.5f);
    EXPECT_THAT(target->calls, ElementsAre(0.5f));
}

TEST_F(SchedulerTest, SchedulingAgainKeepsTheTimeThatHasPassed) {
    // Asked for again in every frame, it still comes.
    for (int i = 0; i < 14; ++i) {
        // 0.2 s is twelve frames, so the call comes in pass 13 although it was asked for anew each
        // time. Pass 14 merely starts the next wait.
        scheduler.scheduleOnce(target.get(), &Target::tick, 0.2f);
        pass();
    }
    EXPECT_EQ(target->calls.size(), 1u);
    scheduler.unscheduleAll(target);

    // A wait can be made longer, a rhythm faster.
    scheduler.scheduleOnce(target.get(), &Target::tick, 0.05f);
    pass(2);
    // One frame of waiting has been counted by now and is kept: the call comes in the 13th pass
    // since the first request, not in the 13th from here.
    scheduler.scheduleOnce(target.get(), &Target::tick, 0.2f);
    pass(10);
    EXPECT_EQ(target->calls.size(), 1u);
    pass();
    EXPECT_EQ(target->calls.size(), 2u);

    scheduler.schedule(target.get(), &Target::tick, 1);
    pass(4);
    // Three frames have been counted, which already fills the new interval, so the very next pass
    // brings the call.
    scheduler.schedule(target.get(), &Target::tick, 0.05f);
    pass();
    EXPECT_EQ(target->calls.size(), 3u);
    scheduler.unscheduleAll(target);

    // A single call that turns into a rhythm waits for its interval.
    scheduler.scheduleOnce(target.get(), &Target::tick, 5);
    pass(2);
    // One frame is counted and kept. Four more make five of the six frames in 0.1 s, and the pass
    // after them brings the call.
    scheduler.schedule(target.get(), &Target::tick, 0.1f);
    pass(4);
    EXPECT_EQ(target->calls.size(), 3u);
    pass();
    EXPECT_EQ(target->calls.size(), 4u);
}

TEST_F(SchedulerTest, CallbacksMayChangeTheList) {
    const auto other = Ref<Target>::adopt(new Target());
    const struct {
        const char* what;
        std::function<void()> change;
        size_t calls;  // of the target in three passes
        size_t callsOfOther;
    } cases[] = {
        {"ends itself", [&] { scheduler.unschedule(target.get(), &Target::tick); }, 1, 3},
        {"ends another", [&] { scheduler.unscheduleAll(other); }, 3, 0},
        {"pauses another", [&] { scheduler.pause(other); }, 3, 0},
        {"ends everything", [&] { scheduler.reset(); }, 1, 0},
        {"starts itself anew",
         [&] {
             scheduler.unschedule(target.get(), &Target::tick);
             scheduler.scheduleOnce(target.get(), &Target::tick, 0);
         },
         3, 3},
    };
    // The target is scheduled first, so its change strikes before the other's turn in the same
    // pass. That is why the other gets no call at all when it is ended or paused.
    for (const auto& [what, change, calls, callsOfOther] : cases) {
        target->calls.clear();
        other->calls.clear();
        target->onCall = change;
        scheduler.schedule(target.get(), &Target::tick);
        scheduler.schedule(other.get(), &Target::tick);
        pass(3);
        EXPECT_EQ(target->calls.size(), calls) << what;
        EXPECT_EQ(other->calls.size(), callsOfOther) << what;
        scheduler.reset();
    }
}

TEST_F(SchedulerTest, WhatIsAddedInAPassWaitsForTheNext) {
    // Were the new timer let into the running pass, the first string would already read "ao".
    target->onCall = [&] { scheduler.scheduleOnce(target.get(), &Target::tock, 0); };
    scheduler.scheduleUpdate(target);
    pass();
    EXPECT_EQ(Target::order, "a");
    target->onCall = {};
    pass();
    EXPECT_EQ(Target::order, "aao");
}

TEST_F(SchedulerTest, KeepsItsTargetsAliveButNotMembersOfOthers) {
    const int ended = Target::ended;
    scheduler.scheduleUpdate(target);
    // A bare pointer, good only as long as the scheduler's own reference holds the target.
    // Unscheduling inside the update gives that reference up, and the target ends with the pass.
    Target* plain = target;
    target = nullptr;
    EXPECT_EQ(Target::ended, ended);
    plain->onCall = [=, this] { scheduler.unscheduleUpdate(plain); };
    pass();
    EXPECT_EQ(Target::ended, ended + 1);

    {
        // No reference keeps an object on the stack alive, so its destruction has to take it off
        // the list; the next pass would otherwise call into a dead object.
        Target member;
        scheduler.scheduleUpdate(&member);
        pass();
    }
    pass();
    EXPECT_EQ(Target::order, "aa");
}

TEST_F(SchedulerTest, LetsGoOfANodeThatWillNeverRunAgain) {
    struct Button : Node {
        void tick(float) {}
    };
    auto node = Ref<Button>::adopt(new Button());
    node->scheduleOnce(&Button::tick, 1);
    pass();
    const WeakPointer<Node> gone = node.get();
    EXPECT_NE(gone.get(), nullptr);
    // The one-second wait is far from over, but the node is not on a stage and nobody else holds
    // it now, so the scheduler must drop it early.
    node = nullptr;
    pass();
    EXPECT_EQ(gone.get(), nullptr);
}

TEST_F(SchedulerTest, WhoIsScheduledWhileItEndsIsGoneAllTheSame) {
    struct Clinging : Target {
        ~Clinging() override {
            // Taking a reference and scheduling during destruction must neither save the object
            // nor destroy it twice, so the count rises by exactly one and no update follows.
            const Ref<Target> kept = this;
            Scheduler::instance().scheduleUpdate(this);
        }
    };
    const int ended = Target::ended;
    Ref<Target>::adopt(new Clinging());
    EXPECT_EQ(Target::ended, ended + 1);
    pass();
    EXPECT_EQ(Target::order, "");
}
