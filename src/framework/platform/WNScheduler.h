#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/Object.h"
#include "framework/core/ListenerList.h"

namespace lussetApp::util {

class WNScheduler;

// A piece of work that advances once a frame.
class IWNScheduleWorker {
public:
    virtual ~IWNScheduleWorker() = default;
    virtual void start(WNScheduler* scheduler) = 0;
    virtual void update(WNScheduler* scheduler, float dt) = 0;
    // True: it stops at once. False: it comes to its end by itself.
    virtual bool requestCancel(WNScheduler* scheduler) = 0;
    virtual void end(WNScheduler* scheduler) = 0;
    virtual bool isDone(WNScheduler* scheduler) = 0;
};

class IWNScheduleEventListener {
public:
    virtual ~IWNScheduleEventListener() = default;
    virtual void startedScheduler(WNScheduler* scheduler) {}
    virtual void startedWorker(WNScheduler* scheduler, IWNScheduleWorker* worker) {}
    virtual void endedWorker(WNScheduler* scheduler, IWNScheduleWorker* worker) {}
    // The scheduler is about to go; whoever keeps a pointer to it forgets it here.
    virtual void endedScheduler(WNScheduler* scheduler) = 0;
};

// Runs workers one after another on the engine's frames. It lives until the last one is done.
class WNScheduler : public engine::Object {
public:
    using Worker = std::unique_ptr<IWNScheduleWorker>;
    static constexpr const char* DEFAULT_TAG = "lussetApp::util::WNSchedler";

    // Null when there is nothing to run.
    using Listener = WeakPointer<IWNScheduleEventListener>;
    static WNScheduler* start(Worker worker, const Listener& listener = nullptr,
                              std::string tag = DEFAULT_TAG, void* userData = nullptr);
    static WNScheduler* start(std::vector<Worker> workers, const Listener& listener,
                              std::string tag = DEFAULT_TAG, void* userData = nullptr);

    // Ends after the current worker, at once if that agrees. Workers behind it don't start.
    void cancel();

    void registerEventListner(const Listener& listener) { m_listeners.add(listener); }
    void unregisterEventListner(const IWNScheduleEventListener* listener) {
        m_listeners.remove(listener);
    }

    IWNScheduleWorker* getCurrentWorker() const { return m_worker.get(); }
    // Frames and milliseconds of the whole and of the current worker.
    int64_t getScheduleUpdateCount() const { return m_scheduleUpdateCount; }
    int64_t getWorkUpdateCount() const { return m_workUpdateCount; }
    int64_t getWorkTotalTime() const;
    int64_t getWorkTime() const;
    const std::string& getTag() const { return m_tag; }
    void* getUserData() const { return m_userData; }

private:
    void update(float dt) override;
    bool startNextWorker();
    void endWorker();
    void carryOutCancel();
    void finish();

    std::deque<Worker> m_queue;
    Worker m_worker;
    ListenerList<IWNScheduleEventListener> m_listeners;
    // While workers and listeners are being called, a cancel waits.
    bool m_isBusy = false;
    bool m_isCancelled = false;
    bool m_isCancelCarriedOut = false;
    bool m_hasEnded = false;
    int64_t m_scheduleUpdateCount = 0;
    int64_t m_workUpdateCount = 0;
    int64_t m_scheduleStart = 0;
    int64_t m_workStart = 0;
    std::string m_tag;
    void* m_userData = nullptr;
};

// Is done after a time, or when it is cancelled.
class WNWaitWorker : public IWNScheduleWorker {
public:
    explicit WNWaitWorker(float seconds) : m_milliseconds(seconds * 1000) {}

    void start(WNScheduler*) override {}
    void update(WNScheduler*, float) override {}
    bool requestCancel(WNScheduler*) override { return m_isCancelled = true; }
    void end(WNScheduler*) override {}
    bool isDone(WNScheduler* scheduler) override {
        return m_isCancelled || m_milliseconds <= static_cast<float>(scheduler->getWorkTime());
    }

private:
    float m_milliseconds;
    bool m_isCancelled = false;
};

}  // namespace lussetApp::util
