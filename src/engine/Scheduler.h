#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/Object.h"

namespace engine {

// Calls objects every frame, at intervals, or once after a delay. It keeps its targets alive. What
// is removed during a pass is not called any more, what is added waits for the next pass.
class Scheduler {
public:
    using Callback = FastDelegate1<float>;
    static constexpr int kForever = std::numeric_limits<int>::max();

    static Scheduler& instance();

    // Calls update(dt) every frame, smaller priorities first.
    void scheduleUpdate(Object* target, int priority = 0, bool isPaused = false);
    void unscheduleUpdate(Object* target);

    // The callback gets the time since its last call. It comes at most once a frame, repeat + 1
    // times in all. Scheduling again keeps the elapsed time and takes the new values.
    void schedule(Object* target, const Callback& callback, float interval, int repeat, float delay,
                  bool isPaused = false);
    // For objects that are no nodes: repeats for ever, without a delay.
    template <class T>
    void schedule(T* target, void (T::*callback)(float), float interval = 0) {
        schedule(target, Callback(target, callback), interval, kForever, 0);
    }
    template <class T>
    void scheduleOnce(T* target, void (T::*callback)(float), float delay) {
        schedule(target, Callback(target, callback), 0, 0, delay);
    }
    void unschedule(Object* target, const Callback& callback);
    template <class T>
    void unschedule(T* target, void (T::*callback)(float)) {
        unschedule(target, Callback(target, callback));
    }
    void unscheduleAll(Object* target);

    void pause(Object* target);
    void resume(Object* target);

    void step(float dt);
    void reset();

private:
    struct Timer;
    struct Target;
    using Timers = std::vector<std::shared_ptr<Timer>>;
    friend class Object;

    Scheduler();
    ~Scheduler();
    Target& targetFor(Object* object, bool isPaused);
    void remove(Object* object, const std::function<bool(const Timer&)>& isMeant);
    void stepTimers(Timers& timers, float dt);
    // For an object that ends while it is still on the list.
    void forget(const Object* object);

    std::unordered_map<const Object*, std::unique_ptr<Target>> m_targets;
    Timers m_updates;
    Timers m_timers;
    uint64_t m_pass = 0;
    bool m_isStepping = false;
    bool m_areUpdatesUnsorted = false;
    bool m_hasRemoved = false;
};

}  // namespace engine
