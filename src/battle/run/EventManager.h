#pragma once

#include <any>
#include <functional>
#include <typeindex>
#include <unordered_map>
#include <utility>
#include <vector>

#include "framework/core/ListenerList.h"

namespace Quest {

// Whoever wants to hear an event derives from this, and from WeakTarget.
template <class Event>
struct Hears {
    virtual ~Hears() = default;
    virtual void hear(const Event& event) = 0;
};

// Tells many what has happened in the battle; BattleEvents.h has the events. What concerns one
// other object only is a call.
class EventManager {
public:
    // Until the target is gone. Who comes first hears first.
    template <class Event, class Target>
    void addListener(Target* target) {
        listeners<Event>().add(WeakPointer<Target>(target));
    }

    template <class Event>
    void tell(const Event& event) {
        listeners<Event>().tell([&](Hears<Event>& listener) { listener.hear(event); });
    }

    // Tells it with the next tick.
    template <class Event>
    void send(Event event) {
        m_sent.push_back([this, event = std::move(event)] { tell(event); });
    }

    // Tells what was sent so far; what is sent meanwhile waits for the next call.
    void deliver() {
        for (const auto& tellEvent : std::exchange(m_sent, {})) {
            tellEvent();
        }
    }

private:
    template <class Event>
    ListenerList<Hears<Event>>& listeners() {
        using List = ListenerList<Hears<Event>>;
        std::any& list = m_listeners[typeid(Event)];
        if (!list.has_value()) {
            list = List();
        }
        return std::any_cast<List&>(list);
    }

    std::unordered_map<std::type_index, std::any> m_listeners;
    std::vector<std::function<void()>> m_sent;
};

}  // namespace Quest
