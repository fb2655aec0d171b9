#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace lussetBase::Threading {
class ArtilleryDelegate;
class Thread;
}  // namespace lussetBase::Threading

// Four threads that transfer the requests of a batch and resources side by side. They live as long
// as the process.
class RZMTWorker {
public:
    static constexpr int kThreadCount = 4;

    static RZMTWorker& instance();

    void enqueue(std::unique_ptr<lussetBase::Threading::ArtilleryDelegate> job);

    // No job starts between pause and resume. Once the running ones have ended, the function is
    // called on the main thread, unless the pool went on before.
    void pause(std::function<void()> whenIdle);
    void resume();
    bool isPaused() const;
    // Drops what has not begun; each dropped transfer ends with its error.
    void clear();

private:
    class WorkerThread;
    using Job = std::unique_ptr<lussetBase::Threading::ArtilleryDelegate>;

    RZMTWorker();
    void work();
    void tellIdle();

    mutable std::mutex m_mutex;
    std::condition_variable m_wake;
    std::deque<Job> m_jobs;
    std::function<void()> m_whenIdle;
    int m_running = 0;
    bool m_isPaused = false;
    int m_pause = 0;  // counts them, so that an old one's call doesn't serve for a new one
    std::vector<std::unique_ptr<WorkerThread>> m_threads;
};
