#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Object.h"

namespace engine {

// The application has lost the screen, which the engine tells; its surface was made anew, which the
// host does.
constexpr std::string_view kEventComeToBackground = "event_come_to_background";
constexpr std::string_view kEventComeToForeground = "event_come_to_foreground";

// Tells observers of a name that it was posted, at once. Observers are not kept alive; one that is
// gone is left out.
class NotificationCenter {
public:
    using Callback = FastDelegate1<Object*>;

    static NotificationCenter& instance();

    // Adding an observer again changes nothing.
    template <class T>
    void addObserver(T* target, void (T::*callback)(Object*), std::string_view name) {
        add(target, Callback(target, callback), name);
    }
    void removeObserver(const WeakTarget* target, std::string_view name);
    void removeAllObservers(const WeakTarget* target);

    void post(std::string_view name, Object* object = nullptr);

private:
    struct Observer {
        const WeakTarget* target;
        Callback callback;
        std::string name;
    };

    void add(const WeakTarget* target, const Callback& callback, std::string_view name);

    std::vector<Observer> m_observers;
};

}  // namespace engine
