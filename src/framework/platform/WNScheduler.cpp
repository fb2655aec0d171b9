/*
 * Runs a queue of workers one at a time, driven by the engine's frame updates. start() queues
 * them, tells the listener and starts the first; update() advances the current worker and, once it
 * is done, ends it and starts the next or finishes. Calls into workers and listeners are made with
 * m_isBusy set, so that a cancel() from inside them only leaves a mark, which carryOutCancel()
 * acts on afterwards.
 */
#include "framework/platform/WNScheduler.h"

#include <algorithm>

#include "engine/Scheduler.h"
#include "framework/core/Clock.h"

namespace lussetApp::util {

WNScheduler* WNScheduler::start(Worker worker, const Listener& listener, std::string tag,
                                void* userData) {
    std::vector<Worker> workers;
    if (worker) {
        workers.push_back(std::move(worker));
    }
    return start(std::move(workers), listener, std::move(tag), userData);
}

WNScheduler* WNScheduler::start(std::vector<Worker> workers, const Listener& listener,
                                std::string tag, void* userData) {
    if (workers.empty()) {
        return nullptr;
    }
    auto* const scheduler = new WNScheduler;
    scheduler->autorelease();
    scheduler->m_tag = std::move(tag);
    scheduler->m_userData = userData;
    scheduler->registerEventListner(listener);
    std::ranges::move(workers, std::back_inserter(scheduler->m_queue));
    scheduler->m_scheduleStart = Clock::monotonicMilliseconds();
    engine::Scheduler::instance().scheduleUpdate(scheduler);

    scheduler->m_isBusy = true;
    scheduler->m_listeners.tell(
        [=](IWNScheduleEventListener& each) { each.startedScheduler(scheduler); });
    scheduler->startNextWorker();
    scheduler->m_isBusy = false;
    // A cancel() during startedScheduler() still lets the first worker start and takes effect
    // here, so the scheduler returned may have ended already.
    scheduler->carryOutCancel();
    return scheduler;
}

void WNScheduler::cancel() {
    m_isCancelled = true;
    if (!m_isBusy) {
        carryOutCancel();
    }
}

void WNScheduler::carryOutCancel() {
    if (!m_isCancelled || m_isCancelCarriedOut || m_hasEnded) {
        return;
    }
    const engine::Ref<WNScheduler> self(this);
    // The worker is asked once. If it refuses, update() goes on until isDone() and then finishes
    // without touching the queue.
    m_isCancelCarriedOut = true;
    m_isBusy = true;
    if (!m_worker || m_worker->requestCancel(this)) {
        endWorker();
        finish();
    }
    m_isBusy = false;
}

void WNScheduler::update(float dt) {
    if (m_hasEnded) {
        return;
    }
    // Holds the object through finish(), since members are still used after it.
    const engine::Ref<WNScheduler> self(this);
    ++m_scheduleUpdateCount;
    ++m_workUpdateCount;
    m_isBusy = true;
    m_worker->update(this, dt);
    if (m_worker->isDone(this)) {
        endWorker();
        // The next worker starts in the same frame but gets its first update() with the next one.
        if (m_isCancelled || !startNextWorker()) {
            finish();
        }
    }
    m_isBusy = false;
    carryOutCancel();
}

bool WNScheduler::startNextWorker() {
    if (m_queue.empty()) {
        return false;
    }
    m_worker = std::move(m_queue.front());
    m_queue.pop_front();
    m_workUpdateCount = 0;
    m_workStart = Clock::monotonicMilliseconds();
    m_worker->start(this);
    m_listeners.tell(
        [this](IWNScheduleEventListener& each) { each.startedWorker(this, m_worker.get()); });
    return true;
}

void WNScheduler::endWorker() {
    if (m_worker) {
        m_worker->end(this);
        m_listeners.tell(
            [this](IWNScheduleEventListener& each) { each.endedWorker(this, m_worker.get()); });
        // Destroyed last, because listeners are given its pointer.
        m_worker.reset();
    }
}

void WNScheduler::finish() {
    m_hasEnded = true;
    engine::Scheduler::instance().unscheduleUpdate(this);
    m_listeners.tell([this](IWNScheduleEventListener& each) { each.endedScheduler(this); });
}

int64_t WNScheduler::getWorkTotalTime() const {
    return Clock::monotonicMilliseconds() - m_scheduleStart;
}

int64_t WNScheduler::getWorkTime() const {
    return Clock::monotonicMilliseconds() - m_workStart;
}

}  // namespace lussetApp::util
