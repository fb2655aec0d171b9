#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "framework/core/Artillery.h"

// Four threads that transfer the requests of a batch, and resources, side by side.
class RZMTWorker {
public:
    using Job = std::unique_ptr<lussetBase::Threading::ArtilleryDelegate>;

    // Lives as long as the process.
    static RZMTWorker& instance();

    // pause() doesn't wait for the end of downloads.
    void enqueue(Job job, bool isDownload = false);

    // No job starts between pause and resume. Once the running ones but downloads have ended and
    // told the main thread, the function is called there, unless the pool went on before.
    void pause(std::function<void()> whenIdle);
    void resume();
    // Paused, and nothing but downloads runs any more.
    bool isIdle() const;

private:
    class Worker;

    RZMTWorker();
    void work();
    void tellWhenIdle();

    mutable std::mutex m_mutex;
    std::condition_variable m_wake;
    std::deque<std::pair<Job, bool>> m_jobs;  // with whether it is a download
    int m_running = 0;                        // jobs that are no downloads
    bool m_isPaused = false;
    int m_pauses = 0;  // tells a new pause from one that is over
    std::function<void()> m_whenIdle;
    std::vector<std::unique_ptr<Worker>> m_workers;
};
