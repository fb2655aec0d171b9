#pragma once

#include <mutex>

namespace sample {

// Something of a world that stands still for as long as this lives: in "server.player()->pay(…)"
// for one call.
template <class T>
class Held {
public:
    Held(std::recursive_mutex& mutex, T& object) : m_lock(mutex), m_object(object) {}

    T& operator*() const { return m_object; }
    T* operator->() const { return &m_object; }

private:
    std::unique_lock<std::recursive_mutex> m_lock;
    T& m_object;
};

}  // namespace sample
