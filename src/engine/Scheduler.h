#pragma once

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

    static Scheduler& instance();

    // Calls update(dt) every frame, smaller priorities first.
    void scheduleUpdate(Object* target, int priority = 0, bool isPaused = false);
    void unscheduleUpdate(Object* target);

    // The callback gets the time since its last call. It comes at most once a frame, repeat + 1
    // times in all. Scheduling again keeps the elapsed time and takes the new values.
    void schedule(Object* target, const Callback& callback, float interval, int repeat, float delay,
                  bool isPaused = false);
    // For objects that are no nodes, for ever and at once.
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
    static constexpr int kForever = 0x7fffffff;
    struct Timer;
    struct Target;

    Scheduler();
    ~Scheduler();
    Target& targetFor(Object* object, bool isPaused);

    std::unordered_map<Object*, std::shared_ptr<Target>> m_targets;
    std::vector<std::shared_ptr<Target>> m_updates;
    std::vector<std::shared_ptr<Target>> m_timed;
};

}  // namespace engine
