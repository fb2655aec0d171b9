/*
 * Work from any thread goes into one locked queue, and the main thread runs it in rounds. A flag
 * beside the queue keeps a second round from being posted while one is due, and a round that runs
 * out of time or throws posts its own successor.
 */
#include "net/http/ReplyQueue.h"

#include <deque>
#include <mutex>

#include "framework/core/Clock.h"
#include "framework/platform/MainThread.h"

namespace {

using Work = std::function<void()>;

constexpr int64_t kMicrosecondsPerFrame = 2'000;

struct Queue {
    std::mutex mutex;
    std::deque<Work> work;
    bool hasRound = false;  // posted or running
};

Queue& queue() {
    static auto* const queue = new Queue;  // transfers may outlive the statics
    return *queue;
}

// An empty answer ends the round.
Work takeNext() {
    const std::lock_guard lock(queue().mutex);
    if (queue().work.empty()) {
        // Cleared under the lock that found the queue empty, so a post that comes right after
        // starts a new round.
        queue().hasRound = false;
        return {};
    }
    Work next = std::move(queue().work.front());
    queue().work.pop_front();
    return next;
}

void runRound() {
    const int64_t end = Clock::runningMicroseconds() + kMicrosecondsPerFrame;
    while (const Work work = takeNext()) {
        try {
            work();
        } catch (...) {
            postToMainThread(runRound);  // the others come all the same
            throw;
        }
        // Looked at after the work, so a round gets at least one piece done, however long that
        // takes.
        if (Clock::runningMicroseconds() >= end) {
            postToMainThread(runRound);  // the next frame
            return;
        }
    }
}

}  // namespace

void ReplyQueue::post(Work work) {
    {
        const std::lock_guard lock(queue().mutex);
        queue().work.push_back(std::move(work));
        if (std::exchange(queue().hasRound, true)) {
            return;
        }
    }
    postToMainThread(runRound);
}
