/*
 * Runs a long job in slices from the scheduler's update. start() registers a Ticker that calls
 * tick(), which does parts until the frame's share of time is used up. The last part ends the
 * ticks, sets m_isDone and calls those who wait. m_ticker is set while the work runs and so
 * doubles as the running flag.
 */
#include "data/SlicedWork.h"

#include "engine/Scheduler.h"
#include "framework/core/Clock.h"

using engine::Scheduler;

namespace {

constexpr int64_t kMicroseconds = 2'000;  // of a frame
constexpr int64_t kHurriedMicroseconds = 10'000;

}  // namespace

struct SlicedWork::Ticker : engine::Object {
    explicit Ticker(SlicedWork& owner) : work(owner) {}
    void update(float) override { work.tick(); }

    SlicedWork& work;
};

SlicedWork::SlicedWork(Part part) : m_part(std::move(part)) {}

SlicedWork::~SlicedWork() {
    // The ticker holds a plain reference to this object, so it must be unscheduled first.
    endTicks();
}

void SlicedWork::start() {
    stop();
    m_ticker = engine::Ref<engine::Object>::adopt(new Ticker(*this));
    Scheduler::instance().scheduleUpdate(m_ticker);
}

void SlicedWork::stop() {
    endTicks();
    m_isPaused = false;
    m_isDone = false;
}

void SlicedWork::endTicks() {
    if (m_ticker) {
        Scheduler::instance().unscheduleUpdate(m_ticker);
        m_ticker = nullptr;
    }
}

void SlicedWork::wait(FastDelegate0 done) {
    if (m_isDone) {
        done();
        return;
    }
    m_waiting.push_back(std::move(done));
    m_isPaused = false;
    if (!isRunning()) {
        start();
    }
}

// A fault ends the work: if each frame failed anew, no screen could tell of it.
bool SlicedWork::doNextPart() try { return m_part(); } catch (...) {
    // m_waiting is kept, so a later run still tells those who wait.
    endTicks();
    throw;
}

void SlicedWork::tick() {
    if (m_isPaused) {
        return;
    }
    const int64_t end =
        Clock::runningMicroseconds() + (m_waiting.empty() ? kMicroseconds : kHurriedMicroseconds);
    // The clock is read after a part, so one is done per frame even if it alone takes longer than
    // the limit.
    do {
        if (!doNextPart()) {
            endTicks();
            // Set before the callbacks, so that a wait() from one of them is answered at once.
            m_isDone = true;
            // Whoever is told may begin to wait anew.
            for (const FastDelegate0& done : std::exchange(m_waiting, {})) {
                done();
            }
            return;
        }
    } while (Clock::runningMicroseconds() < end);
}
