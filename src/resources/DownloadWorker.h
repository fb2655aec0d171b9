#pragma once

#include <cstdint>

#include "framework/core/FastDelegate.h"
#include "framework/platform/WNScheduler.h"
#include "resources/UpdateRun.h"

class DownloadWorkerListener {
public:
    virtual ~DownloadWorkerListener() = default;
    virtual void callbackStop() = 0;
    virtual void callbackReslistDone() = 0;
    virtual void callbackUpdateProgress(int updated, int total) = 0;
};

// A resource update that goes on beside the game. It shows short messages about its progress, tries
// again by itself what failed, and makes way for the updates of screens.
class DownloadWorker : public lussetApp::util::IWNScheduleWorker, public WeakTarget {
public:
    explicit DownloadWorker(DownloadWorkerListener& listener) : m_listener(listener) {}

    // Ends it after the downloads under way.
    void stop();

private:
    using Scheduler = lussetApp::util::WNScheduler;

    void start(Scheduler*) override { begin(); }
    void update(Scheduler* scheduler, float dt) override;
    bool requestCancel(Scheduler*) override { return false; }
    void end(Scheduler*) override {}
    bool isDone(Scheduler*) override { return m_isDone; }

    void begin();
    void finish();
    void updated(UpdateCallbackMessage* message);
    void showProgress();

    DownloadWorkerListener& m_listener;
    std::weak_ptr<const UpdateRun> m_run;
    bool m_isStopped = false;
    bool m_isDone = false;
    int m_lastPercent = 0;
    bool m_isRetryPending = false;
    int64_t m_failedAt = 0;  // of the monotonic clock, in milliseconds
    const ResEntry* m_failed = nullptr;
};
