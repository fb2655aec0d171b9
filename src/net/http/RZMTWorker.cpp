#include "net/http/RZMTWorker.h"

#include "framework/core/Artillery.h"
#include "framework/core/Log.h"
#include "framework/core/Thread.h"
#include "framework/platform/MainThread.h"

class RZMTWorker::WorkerThread : public lussetBase::Threading::Thread {
public:
    explicit WorkerThread(RZMTWorker& pool) : m_pool(pool) {}

private:
    void run() override { m_pool.work(); }

    RZMTWorker& m_pool;
};

RZMTWorker& RZMTWorker::instance() {
    // Never destroyed: a transfer may still run when the process ends.
    static auto* const pool = new RZMTWorker;
    return *pool;
}

RZMTWorker::RZMTWorker() {
    for (int i = 0; i < kThreadCount; ++i) {
        m_threads.push_back(std::make_unique<WorkerThread>(*this));
        if (!m_threads.back()->start()) {
            logMessage(LogLevel::Fatal, "RZMTWorker", "thread_create failed!");
        }
    }
}

void RZMTWorker::enqueue(Job job) {
    {
        std::lock_guard lock(m_mutex);
        m_jobs.push_back(std::move(job));
    }
    m_wake.notify_one();
}

void RZMTWorker::pause(std::function<void()> whenIdle) {
    std::lock_guard lock(m_mutex);
    m_isPaused = true;
    ++m_pause;
    m_whenIdle = std::move(whenIdle);
    tellIdle();
}

void RZMTWorker::resume() {
    {
        std::lock_guard lock(m_mutex);
        m_isPaused = false;
        m_whenIdle = {};
    }
    m_wake.notify_all();
}

bool RZMTWorker::isPaused() const {
    std::lock_guard lock(m_mutex);
    return m_isPaused;
}

void RZMTWorker::clear() {
    std::deque<Job> dropped;
    {
        std::lock_guard lock(m_mutex);
        dropped.swap(m_jobs);
    }
    for (const Job& job : dropped) {
        job->cancelFromArtillery();
    }
}

void RZMTWorker::work() {
    std::unique_lock lock(m_mutex);
    while (true) {
        m_wake.wait(lock, [this] { return !m_isPaused && !m_jobs.empty(); });
        const Job job = std::move(m_jobs.front());
        m_jobs.pop_front();
        ++m_running;
        lock.unlock();
        job->awakeFromArtillery();
        job->doneFromArtillery();
        lock.lock();
        --m_running;
        tellIdle();
    }
}

// Under the lock.
void RZMTWorker::tellIdle() {
    if (m_isPaused && m_running == 0 && m_whenIdle) {
        postToMainThread([this, pause = m_pause, whenIdle = std::exchange(m_whenIdle, {})] {
            std::unique_lock lock(m_mutex);
            const bool isCurrent = m_isPaused && pause == m_pause;
            lock.unlock();
            if (isCurrent) {
                whenIdle();
            }
        });
    }
}
