/*
 * Exercises the restartable Thread and the Artillery worker, which runs queued jobs on a thread of
 * its own. The jobs write to a shared Log: their name when they run, "x" before it when cancelled
 * and "-" before it when deleted, so the lines show both order and ownership. Where the order
 * matters, a first job is held at a gate while others are queued behind it. Most tests read their
 * results after the inner block has ended, because the worker's destructor finishes the remaining
 * jobs first.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <future>

#include "framework/core/Artillery.h"

using namespace lussetBase::Threading;
using testing::ElementsAre;

namespace {

struct Waiter : Thread {
    // Joins here and not in the base, because run() uses members of this type, which must outlive
    // the thread.
    ~Waiter() override { join(); }
    void run() override {
        while (!isStopping()) {
            std::this_thread::yield();
        }
        // Counted once after the loop, so the number of runs equals the number of start and join
        // rounds.
        ++runs;
    }
    std::atomic<int> runs = 0;
};

TEST(ThreadTest, runsUntilJoinedAndMayStartAgain) {
    Waiter waiter;
    EXPECT_TRUE(waiter.isStopped());
    for (int i = 1; i <= 50; ++i) {
        ASSERT_TRUE(waiter.start());
        // A second start is refused while the thread runs, and a second join below does nothing.
        EXPECT_FALSE(waiter.start());
        waiter.join();
        waiter.join();
        EXPECT_TRUE(waiter.isStopped());
        EXPECT_EQ(waiter.runs, i);
    }
}

// Notes what the worker does with its jobs.
struct Log {
    // Jobs may write from the worker and from the thread that cancels them. The tests read the
    // lines without the lock, once the worker is gone.
    std::mutex mutex;
    std::vector<std::string> lines;
    void add(const std::string& line) {
        std::lock_guard lock(mutex);
        lines.push_back(line);
    }
};

class Job : public ArtilleryDelegate {
public:
    // Without a gate the future is invalid and the job doesn't wait.
    Job(Log& log, std::string name, std::shared_future<void> gate = {})
        : m_log(log), m_name(std::move(name)), m_gate(std::move(gate)) {}
    ~Job() override { m_log.add("-" + m_name); }

    void awakeFromArtillery() override {
        m_log.add(m_name);
        if (m_gate.valid()) {
            m_gate.wait();
        }
    }
    // True hands the job over to be deleted, which its destructor notes as "-".
    bool doneFromArtillery() override { return true; }
    bool cancelFromArtillery() override {
        m_log.add("x" + m_name);
        return true;
    }

private:
    Log& m_log;
    std::string m_name;
    std::shared_future<void> m_gate;
};

TEST(ArtilleryTest, runsJobsInOrderAndDrainsAtItsEnd) {
    Log log;
    std::promise<void> gate;
    {
        Artillery worker;
        worker.schedule(new Job(log, "a", gate.get_future().share()), ARTILLERY_PUSH_BACK);
        // The count covers only queued jobs. At zero, "a" has been taken out, so "d" can go to the
        // front of the queue but no longer overtake it.
        while (worker.getCount() > 0) {
            std::this_thread::yield();
        }
        worker.schedule(new Job(log, "b"), ARTILLERY_PUSH_BACK);
        worker.schedule(new Job(log, "c"), ARTILLERY_PUSH_BACK);
        worker.schedule(new Job(log, "d"), ARTILLERY_PUSH_FRONT);
        gate.set_value();
    }
    EXPECT_THAT(log.lines, ElementsAre("a", "-a", "d", "-d", "b", "-b", "c", "-c"));
}

TEST(ArtilleryTest, startsNothingWhilePaused) {
    // Stands before the worker, so that it outlives the jobs that write to it.
    Log log;
    Artillery worker;
    worker.pause();
    worker.schedule(new Job(log, "a"), ARTILLERY_PUSH_BACK);
    // Gives a worker that ignored the pause time to take the job.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_EQ(worker.getCount(), 1u);
    worker.resume();
    while (worker.getCount() > 0) {
        std::this_thread::yield();
    }
}

TEST(ArtilleryTest, endsWhilePausedWithJobsQueued) {
    Log log;
    {
        Artillery worker;
        worker.pause();
        worker.schedule(new Job(log, "a"), ARTILLERY_PUSH_BACK);
    }
    // The destructor runs what is queued even during a pause; nothing is lost or left waiting.
    EXPECT_THAT(log.lines, ElementsAre("a", "-a"));
}

TEST(ArtilleryTest, cancelsOnlyWhatIsQueued) {
    // A job may ask the worker for something while it is being cancelled.
    struct Asker : Job {
        Asker(Log& log, Artillery& worker) : Job(log, "b"), worker(worker) {}
        bool cancelFromArtillery() override {
            // Calls back into the worker from within cancelAll, which must not block. The queue
            // has to be empty by then: otherwise the answer is false, the job isn't deleted and
            // "-b" is missing.
            return Job::cancelFromArtillery() && worker.getCount() == 0;
        }
        Artillery& worker;
    };
    Log log;
    std::promise<void> gate;
    {
        Artillery worker;
        worker.schedule(new Job(log, "a", gate.get_future().share()), ARTILLERY_PUSH_BACK);
        while (worker.getCount() > 0) {
            std::this_thread::yield();
        }
        worker.schedule(new Asker(log, worker), ARTILLERY_PUSH_BACK);
        worker.cancelAll();
        gate.set_value();
    }
    // Unordered, because "a" leaves the queue before it writes its line, so "xb" may come first.
    EXPECT_THAT(log.lines, testing::UnorderedElementsAre("a", "xb", "-b", "-a"));
}

TEST(ArtilleryTest, keepsJobsThatBelongToTheirOwner) {
    struct Own : ArtilleryDelegate {
        void awakeFromArtillery() override { ++runs; }
        bool doneFromArtillery() override { return false; }
        bool cancelFromArtillery() override { return false; }
        int runs = 0;
    };
    // Lives on the stack and outlives the worker. Since it answers false it is never deleted, and
    // the same object may be queued twice.
    Own own;
    {
        Artillery worker;
        worker.schedule(&own, ARTILLERY_PUSH_BACK);
        worker.schedule(&own, ARTILLERY_PUSH_BACK);
    }
    EXPECT_EQ(own.runs, 2);
}

TEST(ArtilleryTest, losesNoJobUnderLoad) {
    struct Count : ArtilleryDelegate {
        explicit Count(std::atomic<int>& ended) : ended(ended) {}
        ~Count() override { ++ended; }
        void awakeFromArtillery() override {}
        bool doneFromArtillery() override { return true; }
        bool cancelFromArtillery() override { return true; }
        std::atomic<int>& ended;
    };
    constexpr int kThreads = 8;
    constexpr int kJobs = 2000;
    // Counts deletions, whether a job ran or was cancelled, so a lost job makes the sum too small
    // and one deleted twice too large: 8 * 2000 = 16000 are due.
    std::atomic<int> ended = 0;
    {
        Artillery worker;
        // Declared after the worker, so these threads are joined before it is destroyed and none
        // schedules on a dead worker.
        std::vector<std::jthread> threads;
        for (int t = 0; t < kThreads; ++t) {
            threads.emplace_back([&, t] {
                for (int i = 0; i < kJobs; ++i) {
                    worker.schedule(new Count(ended),
                                    i % 3 ? ARTILLERY_PUSH_BACK : ARTILLERY_PUSH_FRONT);
                    // True 20 times in each thread, at a different offset for each, so pauses and
                    // cancellations fall between other threads' work.
                    if (i % 100 == t) {
                        worker.pause();
                        worker.resume();
                        worker.cancelAll();
                    }
                }
            });
        }
    }
    EXPECT_EQ(ended, kThreads * kJobs);
}

TEST(ArtilleryTest, runsAnImmediateJobBesideTheQueue) {
    std::promise<std::thread::id> ran;
    ASSERT_EQ(Artillery::runImmediate([&] { ran.set_value(std::this_thread::get_id()); }), 0);
    // get() waits until the job has run, and the differing id shows that it ran on another thread.
    EXPECT_NE(ran.get_future().get(), std::this_thread::get_id());
}

}  // namespace
