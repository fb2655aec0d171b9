/*
 * Runs chains of workers on a clock that stands still until step() moves it. The fixture is itself
 * the listener and writes "[" and "]" for the scheduler and "(" and ")" for a worker, so one
 * string shows the order of events and which workers never began.
 */
#include "framework/platform/WNScheduler.h"

#include <gtest/gtest.h>

#include "engine/Scheduler.h"
#include "framework/core/Clock.h"

namespace {

using namespace lussetApp::util;

class WNSchedulerTest : public testing::Test, public WeakTarget, public IWNScheduleEventListener {
protected:
    // Asks for a cancel from inside its own update.
    struct SelfCancelling : WNWaitWorker {
        // A wait of 100 seconds cannot run out in the test, so an end can come from the cancel
        // alone.
        SelfCancelling() : WNWaitWorker(100) {}
        void update(WNScheduler* scheduler, float) override { scheduler->cancel(); }
    };
    // Only stops when its time is over.
    struct Stubborn : WNWaitWorker {
        using WNWaitWorker::WNWaitWorker;
        bool requestCancel(WNScheduler*) override { return false; }
    };

    WNSchedulerTest() { Clock::hold(0); }
    ~WNSchedulerTest() override {
        // Schedulers still running must go while the fixture, their listener, exists.
        engine::Scheduler::instance().reset();
        engine::drainAutoreleasePool();
        Clock::release();
    }

    template <class... Workers>
    WNScheduler* start(Workers... workers) {
        // Workers are held by unique_ptr, which cannot be copied out of an initializer list, so
        // they are pushed one by one.
        std::vector<WNScheduler::Worker> list;
        (list.push_back(std::make_unique<Workers>(workers)), ...);
        WNScheduler* const scheduler = WNScheduler::start(std::move(list), this);
        // With the pool drained, a running scheduler has to be kept alive by something other than
        // the pool. The returned pointer owns nothing.
        engine::drainAutoreleasePool();
        return scheduler;
    }

    void step(int milliseconds) {
        // The clock takes microseconds and the engine seconds. The clock moves first so that
        // workers see the new time during the step.
        Clock::advance(milliseconds * 1000);
        engine::Scheduler::instance().step(static_cast<float>(milliseconds) / 1000);
    }

    std::string m_heard;

private:
    void startedScheduler(WNScheduler*) override { m_heard += "["; }
    void startedWorker(WNScheduler*, IWNScheduleWorker*) override { m_heard += "("; }
    void endedWorker(WNScheduler*, IWNScheduleWorker*) override { m_heard += ")"; }
    void endedScheduler(WNScheduler*) override { m_heard += "]"; }
};

TEST_F(WNSchedulerTest, runsWorkersOneAfterAnother) {
    start(WNWaitWorker(0.5f), WNWaitWorker(0.5f));
    step(400);
    EXPECT_EQ(m_heard, "[(");
    // 600 ms in total is past the first 0.5 seconds, and the next step to 1200 ms is past both
    // waits.
    step(200);
    EXPECT_EQ(m_heard, "[()(");
    step(600);
    EXPECT_EQ(m_heard, "[()()]");
}

TEST_F(WNSchedulerTest, endsAtOnceWhenTheWorkerAgrees) {
    // The Ref keeps the scheduler valid for the second cancel(), which must not report the end
    // again.
    const engine::Ref<WNScheduler> scheduler = start(WNWaitWorker(1), WNWaitWorker(1));
    scheduler->cancel();
    scheduler->cancel();
    step(2000);
    EXPECT_EQ(m_heard, "[()]");
}

TEST_F(WNSchedulerTest, letsAWorkerCancelWhileItRuns) {
    start(SelfCancelling(), WNWaitWorker(1));
    step(10);
    EXPECT_EQ(m_heard, "[()]");
}

TEST_F(WNSchedulerTest, waitsForAWorkerThatGoesOn) {
    // The refused cancel is remembered: the worker runs on past 500 ms and ends by 1100 ms, but
    // the second one never starts.
    start(Stubborn(1), WNWaitWorker(1))->cancel();
    step(500);
    EXPECT_EQ(m_heard, "[(");
    step(600);
    EXPECT_EQ(m_heard, "[()]");
}

TEST_F(WNSchedulerTest, hasNothingToRunWithoutWorkers) {
    EXPECT_EQ(start(), nullptr);
    EXPECT_EQ(WNScheduler::start(nullptr, this), nullptr);
}

}  // namespace
