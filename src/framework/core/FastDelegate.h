#pragma once

#include <cstddef>
#include <cstring>
#include <memory>
#include <type_traits>

// Base of every object whose callbacks may arrive after its end (screens, popups, controllers).
// Delegates that point to one do nothing once it is gone.
class WeakTarget {
public:
    // Expires with the object. The first to ask is the object's own thread.
    std::weak_ptr<const void> weakHandle() const {
        if (!m_handle) {
            m_handle = std::make_shared<char>();
        }
        return m_handle;
    }

protected:
    WeakTarget() = default;
    WeakTarget(const WeakTarget&) {}
    WeakTarget& operator=(const WeakTarget&) { return *this; }
    ~WeakTarget() = default;

private:
    // Made when it is first asked for: most objects never need one.
    mutable std::shared_ptr<const void> m_handle;
};

// An object and one of its member functions. Delegates of the same pair compare equal; an empty
// one is not called.
template <class... Args>
class FastDelegate {
public:
    FastDelegate() = default;

    template <class Object, class Owner, class Result, class... Formal>
    FastDelegate(Object* object, Result (Owner::*function)(Formal...)) {
        bind(object, function);
    }

    template <class Object, class Owner, class Result, class... Formal>
    FastDelegate(const Object* object, Result (Owner::*function)(Formal...) const) {
        bind(object, function);
    }

    explicit operator bool() const { return m_call && !isGone(); }
    bool empty() const { return !m_call; }
    void clear() { *this = FastDelegate(); }

    void operator()(Args... args) const {
        if (m_call && !isGone()) {
            m_call(m_object, m_function, std::forward<Args>(args)...);
        }
    }

    friend bool operator==(const FastDelegate& a, const FastDelegate& b) {
        return a.m_object == b.m_object && a.m_call == b.m_call &&
               std::memcmp(a.m_function, b.m_function, sizeof(a.m_function)) == 0;
    }

private:
    struct Any {
        void any();
    };
    using Storage = std::byte[sizeof(&Any::any)];
    using Call = void (*)(void*, const Storage&, Args...);

    template <class Object, class Function>
    void bind(Object* object, Function function) {
        static_assert(sizeof(function) == sizeof(Storage));
        if (!object || !function) {
            return;
        }
        m_object = const_cast<std::remove_const_t<Object>*>(object);
        std::memcpy(m_function, &function, sizeof(function));
        m_call = [](void* target, const Storage& stored, Args... args) {
            Function member;
            std::memcpy(&member, stored, sizeof(member));
            (static_cast<Object*>(target)->*member)(std::forward<Args>(args)...);
        };
        if constexpr (std::is_base_of_v<WeakTarget, std::remove_const_t<Object>>) {
            m_handle = object->weakHandle();
            m_isWeak = true;
        }
    }

    bool isGone() const { return m_isWeak && m_handle.expired(); }

    void* m_object = nullptr;
    Storage m_function{};
    Call m_call = nullptr;
    std::weak_ptr<const void> m_handle;
    bool m_isWeak = false;
};

using FastDelegate0 = FastDelegate<>;
template <class A>
using FastDelegate1 = FastDelegate<A>;
template <class A, class B>
using FastDelegate2 = FastDelegate<A, B>;
template <class A, class B, class C>
using FastDelegate3 = FastDelegate<A, B, C>;
