/*
 * Calls observers by name, at once and in the order they were added. Each entry joins a target's
 * address and a name to a delegate that tests as empty once its target is gone. add() passes over
 * such entries when it looks for a duplicate, and post() sweeps them out before it calls the
 * others.
 */
#include "engine/NotificationCenter.h"

#include <algorithm>

namespace engine {

NotificationCenter& NotificationCenter::instance() {
    static auto& center = *new NotificationCenter();
    return center;
}

void NotificationCenter::add(const WeakTarget* target, const Callback& callback,
                             std::string_view name) {
    // The callback is not compared: a second method of the same target under the same name is not
    // added.
    const bool isKnown = std::any_of(m_observers.begin(), m_observers.end(), [&](const auto& o) {
        return o.target == target && o.name == name && o.callback;
    });
    if (!isKnown) {
        m_observers.push_back({target, callback, std::string(name)});
    }
}

void NotificationCenter::removeObserver(const WeakTarget* target, std::string_view name) {
    std::erase_if(m_observers, [&](const auto& o) { return o.target == target && o.name == name; });
}

void NotificationCenter::removeAllObservers(const WeakTarget* target) {
    std::erase_if(m_observers, [&](const auto& o) { return o.target == target; });
}

void NotificationCenter::post(std::string_view name, Object* object) {
    std::erase_if(m_observers, [](const auto& observer) { return !observer.callback; });
    // Observers may come and go on the way; who has gone is not told.
    const std::vector<Observer> observers = m_observers;
    // Holds the object, which may be null, until the last callback has returned.
    const Ref<Object> kept = object;
    for (const Observer& observer : observers) {
        const bool isThere =
            observer.name == name &&
            std::any_of(m_observers.begin(), m_observers.end(), [&](const auto& o) {
                return o.target == observer.target && o.name == observer.name;
            });
        if (isThere) {
            observer.callback(object);
        }
    }
}

}  // namespace engine
