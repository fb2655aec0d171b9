#include "framework/core/Artillery.h"

#include <system_error>

#include "framework/core/Log.h"
#include "framework/core/ResultCode.h"

namespace lussetBase::Threading {

Artillery& Artillery::getInstance() {
    static Artillery* const worker = new Artillery;  // outlives the statics that its jobs use
    return *worker;
}

int32_t Artillery::runImmediate(std::function<void()> function) {
    try {
        std::thread(std::move(function)).detach();
        return LT_SUCCESS;
    } catch (const std::system_error&) {
        logMessage(LogLevel::Fatal, "Artillery", "runImmediate: no thread");
        return LT_FAILURE;
    }
}

Artillery::Artillery() {
    if (!start()) {
        logMessage(LogLevel::Fatal, "Artillery", "no thread");
    }
}

Artillery::~Artillery() {
    {
        std::lock_guard lock(m_mutex);
        m_isEnding = true;
    }
    m_wake.notify_one();
    join();
}

void Artillery::schedule(ArtilleryDelegate* job, tagMETHOD position) {
    {
        std::lock_guard lock(m_mutex);
        m_jobs.insert(position == ARTILLERY_PUSH_FRONT ? m_jobs.begin() : m_jobs.end(), job);
    }
    m_wake.notify_one();
}

void Artillery::cancelAll() {
    std::deque<ArtilleryDelegate*> jobs;
    {
        std::lock_guard lock(m_mutex);
        jobs.swap(m_jobs);
    }
    for (ArtilleryDelegate* const job : jobs) {
        if (job->cancelFromArtillery()) {
            delete job;
        }
    }
}

void Artillery::pause() {
    std::lock_guard lock(m_mutex);
    m_isPaused = true;
}

void Artillery::resume() {
    {
        std::lock_guard lock(m_mutex);
        m_isPaused = false;
    }
    m_wake.notify_one();
}

size_t Artillery::getCount() {
    std::lock_guard lock(m_mutex);
    return m_jobs.size();
}

ArtilleryDelegate* Artillery::nextJob() {
    std::unique_lock lock(m_mutex);
    m_wake.wait(lock, [this] { return m_isEnding || (!m_isPaused && !m_jobs.empty()); });
    if (m_jobs.empty()) {
        return nullptr;
    }
    ArtilleryDelegate* const job = m_jobs.front();
    m_jobs.pop_front();
    return job;
}

void Artillery::run() {
    while (ArtilleryDelegate* const job = nextJob()) {
        job->awakeFromArtillery();
        if (job->doneFromArtillery()) {
            delete job;
        }
    }
}

}  // namespace lussetBase::Threading
