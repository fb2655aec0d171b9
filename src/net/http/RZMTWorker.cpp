/*
 * Runs transfers on a few threads that share one queue, which can be held back. Each thread loops
 * in work() and takes the oldest job unless the pool is paused. pause() lets running jobs finish
 * and then has its callback called by way of the ReplyQueue; resume() opens the queue again.
 */
#include "net/http/RZMTWorker.h"

#include "framework/core/Log.h"
#include "framework/core/Thread.h"
#include "net/http/ReplyQueue.h"

namespace {

constexpr int kThreads = 4;

}  // namespace

class RZMTWorker::Worker : public lussetBase::Threading::Thread {
public:
    explicit Worker(RZMTWorker& pool) : m_pool(pool) {}

private:
    void run() override { m_pool.work(); }

    RZMTWorker& m_pool;
};

RZMTWorker& RZMTWorker::instance() {
    static auto* const pool = new RZMTWorker;  // a transfer may outlive the statics
    return *pool;
}

RZMTWorker::RZMTWorker() {
    for (int i = 0; i < kThreads; ++i) {
        auto worker = std::make_unique<Worker>(*this);
        if (worker->start()) {
            m_workers.push_back(std::move(worker));
        }
    }
}

void RZMTWorker::enqueue(Job job, bool isDownload) {
    // Without a thread the job would wait forever.
    if (m_workers.empty()) {
        logMessage(LogLevel::Fatal, "RZMTWorker", "no thread");
        job->cancelFromArtillery();
        return;
    }
    {
        const std::lock_guard lock(m_mutex);
        m_jobs.emplace_back(std::move(job), isDownload);
    }
    m_wake.notify_one();
}

void RZMTWorker::pause(std::function<void()> whenIdle) {
    const std::lock_guard lock(m_mutex);
    m_isPaused = true;
    ++m_pauses;
    m_whenIdle = std::move(whenIdle);
    tellWhenIdle();
}

void RZMTWorker::resume() {
    {
        const std::lock_guard lock(m_mutex);
        m_isPaused = false;
        m_whenIdle = {};
    }
    m_wake.notify_all();
}

bool RZMTWorker::isIdle() const {
    const std::lock_guard lock(m_mutex);
    return m_isPaused && m_running == 0;
}

void RZMTWorker::work() {
    std::unique_lock lock(m_mutex);
    while (true) {
        m_wake.wait(lock, [this] { return !m_isPaused && !m_jobs.empty(); });
        const auto [job, isDownload] = std::move(m_jobs.front());
        m_jobs.pop_front();
        // Downloads are not counted: with two requests and a download running, a paused pool is
        // idle once the two are done.
        m_running += isDownload ? 0 : 1;
        lock.unlock();
        job->awakeFromArtillery();
        job->doneFromArtillery();
        lock.lock();
        m_running -= isDownload ? 0 : 1;
        tellWhenIdle();
    }
}

// The caller holds the lock.
void RZMTWorker::tellWhenIdle() {
    if (!m_isPaused || m_running > 0 || !m_whenIdle) {
        return;
    }
    // The number tells pauses apart: if pause 1 is followed by resume() and pause 2 before this
    // runs, 1 differs from 2 and the old callback is discarded. The lock is released first, so
    // that the callback may itself call pause() or resume().
    ReplyQueue::post([this, pause = m_pauses, whenIdle = std::exchange(m_whenIdle, {})] {
        std::unique_lock lock(m_mutex);
        const bool isStillPaused = m_isPaused && pause == m_pauses;
        lock.unlock();
        if (isStillPaused) {
            whenIdle();
        }
    });
}
