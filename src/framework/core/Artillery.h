#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>

#include "framework/core/Thread.h"

namespace lussetBase::Threading {

// A job of the worker. It stays its creator's unless one of the two answers lets the worker delete
// it.
class ArtilleryDelegate {
public:
    virtual ~ArtilleryDelegate() = default;

    // The work, on the worker's thread; doneFromArtillery() follows at once.
    virtual void awakeFromArtillery() = 0;
    virtual bool doneFromArtillery() = 0;
    // Instead of the work, when the job is cancelled before its turn.
    virtual bool cancelFromArtillery() = 0;
};

enum tagMETHOD : uint32_t { ARTILLERY_PUSH_FRONT = 0x40000000, ARTILLERY_PUSH_BACK = 0x80000000 };

// The framework's worker: one thread that runs queued jobs one after another. Every call may come
// from any thread, also from a job.
class Artillery final : private Thread {
public:
    // The worker that all share; it lives as long as the process.
    static Artillery& getInstance();
    // Runs the function at once on a thread of its own; LT_FAILURE when there can't be one.
    static int32_t runImmediate(std::function<void()> function);

    Artillery();
    // Runs what is still queued, paused or not, and ends the thread.
    ~Artillery() override;

    void schedule(ArtilleryDelegate* job, tagMETHOD position);
    // Drops all queued jobs; the one that runs goes on.
    void cancelAll();
    // No job starts between pause and resume.
    void pause();
    void resume();
    size_t getCount();

private:
    void run() override;
    ArtilleryDelegate* nextJob();

    std::mutex m_mutex;
    std::condition_variable m_wake;
    std::deque<ArtilleryDelegate*> m_jobs;
    bool m_isPaused = false;
    bool m_isEnding = false;
};

}  // namespace lussetBase::Threading
