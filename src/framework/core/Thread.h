#pragma once

#include <atomic>
#include <mutex>
#include <thread>

namespace lussetBase::Threading {

// A thread whose work is the run() of a derived class. The owner joins it before the object ends.
class Thread {
public:
    Thread() = default;
    Thread(const Thread&) = delete;
    Thread& operator=(const Thread&) = delete;
    // Ends the process when run() still goes on: the object that it works on is gone by now.
    virtual ~Thread();

    // False when the thread can't be made or still runs.
    bool start();
    // Asks run() to end, by isStopping(), and waits until it has.
    void join();

    bool isRunning() const { return m_status == Status::Running; }
    bool isStopping() const { return m_status == Status::Stopping; }
    bool isStopped() const { return m_status == Status::Stopped; }

protected:
    virtual void run() = 0;

private:
    enum class Status { Running, Stopping, Stopped };

    std::mutex m_mutex;  // guards the handle
    std::thread m_thread;
    std::atomic<Status> m_status = Status::Stopped;
};

}  // namespace lussetBase::Threading
