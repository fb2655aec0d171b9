#pragma once

#include <utility>

#include "framework/core/FastDelegate.h"

// Points to a WeakTarget that others own, and to nothing once that is gone.
template <class T>
class WeakPointer {
public:
    WeakPointer() = default;
    WeakPointer(std::nullptr_t) {}
    template <class Target>
    WeakPointer(Target* target) : m_target(target) {
        if (target) {
            m_handle = target->weakHandle();
        }
    }

    template <class Other>
    WeakPointer(const WeakPointer<Other>& other)
        : m_target(other.m_target), m_handle(other.m_handle) {}

    T* get() const { return m_handle.expired() ? nullptr : m_target; }
    T* operator->() const { return get(); }
    explicit operator bool() const { return get(); }

private:
    template <class Other>
    friend class WeakPointer;

    T* m_target = nullptr;
    std::weak_ptr<const void> m_handle;
};

// A callback that does nothing once its target is gone: whileAlive(this, [this](int n) { ... }).
// The target is a WeakTarget, or an object in shared pointers, which then lives until the call
// returns.
template <class Target, class Function>
auto whileAlive(Target* target, Function function) {
    if constexpr (std::is_base_of_v<WeakTarget, Target>) {
        return [handle = target->weakHandle(), function = std::move(function)](auto&&... values) {
            if (!handle.expired()) {
                function(std::forward<decltype(values)>(values)...);
            }
        };
    } else {
        return [weak = target->weak_from_this(), function = std::move(function)](auto&&... values) {
            if (const auto kept = weak.lock()) {
                function(std::forward<decltype(values)>(values)...);
            }
        };
    }
}
