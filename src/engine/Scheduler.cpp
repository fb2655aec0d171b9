/*
 * Runs per-frame updates and then timers once per step(), updates by rising priority. Each timer
 * is shared by two lists: its target's own, used to find it, and m_updates or m_timers, which are
 * walked. Removal takes it off the first but only marks it for the second, which step() sweeps
 * after the walk, so callbacks may schedule and unschedule meanwhile. The scheduler holds one
 * reference to an object for as long as it has timers.
 */
#include "engine/Scheduler.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/Node.h"

namespace engine {
namespace {

// Frames are never quite even: a timer for every frame or every other one keeps to its count. An
// eighth of a frame.
constexpr float kHairShort = 1.0f / 480;

}  // namespace

struct Scheduler::Target {
    Object* object;
    bool isPaused;
    Timers timers;  // the per-frame update among them
};

// A callback at intervals, or the per-frame update when there is no callback.
struct Scheduler::Timer {
    Target* target;
    Callback callback;
    int priority = 0;
    float interval = 0;
    float delay = 0;
    int callsLeft = kForever;
    float elapsed = 0;
    bool hasStarted = false;
    bool isWaitingForDelay = false;
    bool isRemoved = false;
    uint64_t addedInPass = 0;

    bool isUpdate() const { return callback.empty(); }
    bool advance(float dt);
};

Scheduler::Scheduler() = default;
Scheduler::~Scheduler() = default;

Scheduler& Scheduler::instance() {
    static auto& scheduler = *new Scheduler();
    return scheduler;
}

Scheduler::Target& Scheduler::targetFor(Object* object, bool isPaused) {
    auto& target = m_targets[object];
    if (!target) {
        object->retain();
        // Held by pointer because timers point to it, so its address must not change with the map.
        // isPaused counts only here; for a known target it is ignored.
        target = std::make_unique<Target>(Target{object, isPaused, {}});
    }
    return *target;
}

void Scheduler::scheduleUpdate(Object* object, int priority, bool isPaused) {
    Target& target = targetFor(object, isPaused);
    const auto known = std::find_if(target.timers.begin(), target.timers.end(),
                                    [](const auto& timer) { return timer->isUpdate(); });
    if (known != target.timers.end()) {
        m_areUpdatesUnsorted |= (*known)->priority != priority;
        (*known)->priority = priority;
        return;
    }
    auto timer = std::make_shared<Timer>(Timer{&target});
    timer->priority = priority;
    timer->addedInPass = m_isStepping ? m_pass : 0;
    // The last entry is enough to compare with while the list is sorted: after 0 and 5, a 3 calls
    // for sorting, another 5 does not. The sorting waits for the next step(), since a walk may be
    // under way.
    m_areUpdatesUnsorted |= !m_updates.empty() && m_updates.back()->priority > priority;
    target.timers.push_back(timer);
    m_updates.push_back(std::move(timer));
}

void Scheduler::unscheduleUpdate(Object* target) {
    remove(target, [](const Timer& timer) { return timer.isUpdate(); });
}

void Scheduler::schedule(Object* object, const Callback& callback, float interval, int repeat,
                         float delay, bool isPaused) {
    if (callback.empty()) {
        return;
    }
    Target& target = targetFor(object, isPaused);
    const auto known = std::find_if(target.timers.begin(), target.timers.end(),
                                    [&](const auto& t) { return t->callback == callback; });
    const bool isNew = known == target.timers.end();
    auto timer = isNew ? std::make_shared<Timer>(Timer{&target, callback}) : *known;
    timer->interval = interval;
    timer->delay = delay;
    // repeat counts the calls after the first: 2 makes three calls.
    timer->callsLeft = repeat == kForever ? kForever : repeat + 1;
    // A timer that runs once waits for the delay alone, even if that is 0, and not for the
    // interval. Scheduling a repeating timer again applies the new delay only if it is still
    // waiting for the old one.
    timer->isWaitingForDelay = repeat == 0 || (delay > 0 && (isNew || timer->isWaitingForDelay));
    if (isNew) {
        timer->addedInPass = m_isStepping ? m_pass : 0;
        target.timers.push_back(timer);
        m_timers.push_back(std::move(timer));
    }
}

void Scheduler::unschedule(Object* target, const Callback& callback) {
    remove(target, [&](const Timer& timer) { return timer.callback == callback; });
}

void Scheduler::unscheduleAll(Object* target) {
    remove(target, [](const Timer&) { return true; });
}

void Scheduler::remove(Object* object, const std::function<bool(const Timer&)>& isMeant) {
    const auto found = m_targets.find(object);
    if (found == m_targets.end()) {
        return;
    }
    std::erase_if(found->second->timers, [&](const auto& timer) {
        timer->isRemoved = isMeant(*timer);
        m_hasRemoved |= timer->isRemoved;
        return timer->isRemoved;
    });
    // A target without timers is not kept. Its entry goes before the reference, since release()
    // may end the object.
    if (found->second->timers.empty()) {
        m_targets.erase(found);
        object->release();
    }
}

// The object's destructor calls this, so the reference must not be released here as remove() does.
void Scheduler::forget(const Object* object) {
    const auto found = m_targets.find(object);
    if (found != m_targets.end()) {
        for (const auto& timer : found->second->timers) {
            timer->isRemoved = m_hasRemoved = true;
        }
        m_targets.erase(found);
    }
}

void Scheduler::pause(Object* target) {
    const auto found = m_targets.find(target);
    if (found != m_targets.end()) {
        found->second->isPaused = true;
    }
}

void Scheduler::resume(Object* target) {
    const auto found = m_targets.find(target);
    if (found != m_targets.end()) {
        found->second->isPaused = false;
    }
}

// The first pass only starts the count, so that a hitch before it takes nothing away.
bool Scheduler::Timer::advance(float dt) {
    elapsed += hasStarted ? dt : 0;
    hasStarted = true;
    const float wait = isWaitingForDelay ? delay : interval;
    // Fires a little early, by a quarter of the wait but at most kHairShort. A wait of 1/30 is
    // over at 1/30 - 1/480 = 1/32, so two slightly short frames suffice. A wait of 0 is over on
    // the first pass already.
    return elapsed + std::min(wait / 4, kHairShort) >= wait;
}

void Scheduler::stepTimers(Timers& timers, float dt) {
    // What is added to this list during the walk lies beyond count. A timer that an update adds to
    // m_timers does not, which is why addedInPass is checked as well.
    const size_t count = timers.size();
    for (size_t i = 0; i < count; ++i) {
        Timer& timer = *timers[i];
        // Has to come before timer.target is used: the target of a removed timer may be destroyed
        // already.
        if (timer.isRemoved || timer.addedInPass == m_pass) {
            continue;
        }
        if (timer.target->isPaused) {
            if (timer.target->object->getReferenceCount() == 1) {
                // Nobody else holds it, so it will never run again.
                unscheduleAll(timer.target->object);
            }
            continue;
        }
        // Keeps the object alive through its own call, even if that unschedules it.
        const Ref<Object> object = timer.target->object;
        if (Director::instance().getNextScene() && dynamic_cast<const Node*>(object.get())) {
            continue;  // Its screen is being left.
        }
        if (timer.isUpdate()) {
            object->update(dt);
            continue;
        }
        if (!timer.advance(dt)) {
            continue;
        }
        // One call covers all the time that passed: an interval of 0.1 and a frame of 0.35 give
        // one call with 0.35, and nothing is carried over. elapsed is 0 when a timer without a
        // wait fires on its first pass, which then passes dt.
        const float sinceLastCall = timer.elapsed > 0 ? timer.elapsed : dt;
        timer.elapsed = 0;
        timer.isWaitingForDelay = false;
        const Callback callback = timer.callback;
        if (timer.callsLeft != kForever && --timer.callsLeft <= 0) {
            // Before the call, which may schedule it once more.
            unschedule(object, callback);
        }
        callback(sinceLastCall);
    }
}

void Scheduler::step(float dt) {
    ++m_pass;
    if (m_areUpdatesUnsorted) {
        m_areUpdatesUnsorted = false;
        std::stable_sort(m_updates.begin(), m_updates.end(),
                         [](const auto& a, const auto& b) { return a->priority < b->priority; });
    }
    m_isStepping = true;
    stepTimers(m_updates, dt);
    stepTimers(m_timers, dt);
    m_isStepping = false;
    if (m_hasRemoved) {
        m_hasRemoved = false;
        const auto isRemoved = [](const auto& timer) { return timer->isRemoved; };
        std::erase_if(m_updates, isRemoved);
        std::erase_if(m_timers, isRemoved);
    }
}

void Scheduler::reset() {
    // Starts from the front each time, since releasing an object may change the map.
    while (!m_targets.empty()) {
        unscheduleAll(m_targets.begin()->second->object);
    }
}

}  // namespace engine
