/*
 * Runs a derived class's run() on a std::thread that can be started again after it ends. The
 * atomic status carries the stop request to run(), which has to poll isStopping(), and the mutex
 * guards only the handle.
 */
#include "framework/core/Thread.h"

#include <cstdlib>
#include <system_error>

#include "framework/core/Log.h"

namespace lussetBase::Threading {

Thread::~Thread() {
    if (!isStopped()) {
        logMessage(LogLevel::Error, "Thread", "%s",
                   "a thread's object ends before its work: the class lacks a join()");
        std::abort();
    }
    join();
}

bool Thread::start() {
    std::lock_guard lock(m_mutex);
    if (!isStopped()) {
        return false;
    }
    // A finished thread keeps its handle, and assigning over a joinable one would end the process.
    if (m_thread.joinable()) {
        m_thread.join();
    }
    m_status = Status::Running;
    try {
        m_thread = std::thread([this] {
            run();
            m_status = Status::Stopped;
        });
    } catch (const std::system_error&) {
        m_status = Status::Stopped;
        return false;
    }
    return true;
}

void Thread::join() {
    std::thread thread;
    {
        std::lock_guard lock(m_mutex);
        // Taking the handle out lets the wait happen without the mutex.
        thread = std::move(m_thread);
        Status running = Status::Running;
        // Work that has already finished stays Stopped.
        m_status.compare_exchange_strong(running, Status::Stopping);
    }
    if (thread.joinable()) {
        thread.join();
    }
}

}  // namespace lussetBase::Threading
