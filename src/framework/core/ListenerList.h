#pragma once

#include <algorithm>
#include <vector>

#include "framework/core/WeakPointer.h"

// Listeners that others own, told in the order in which they came until they are gone. One may come
// or go while they are told.
template <class Listener>
class ListenerList {
public:
    // Adding one again changes nothing.
    void add(const WeakPointer<Listener>& listener) {
        const auto isSame = [&](const auto& known) { return known.get() == listener.get(); };
        if (listener && std::none_of(m_listeners.begin(), m_listeners.end(), isSame)) {
            m_listeners.push_back(listener);
        }
    }

    void remove(const Listener* listener) {
        for (auto& known : m_listeners) {
            if (known.get() == listener) {
                known = nullptr;
            }
        }
    }

    // Takes a function of a Listener&.
    template <class Event>
    void tell(const Event& event) {
        if (m_depth == 0) {
            std::erase_if(m_listeners, [](const auto& listener) { return !listener; });
        }
        ++m_depth;
        const size_t count = m_listeners.size();
        for (size_t i = 0; i < count; ++i) {
            if (Listener* listener = m_listeners[i].get()) {
                event(*listener);
            }
        }
        --m_depth;
    }

private:
    std::vector<WeakPointer<Listener>> m_listeners;
    int m_depth = 0;
};
