#pragma once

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
