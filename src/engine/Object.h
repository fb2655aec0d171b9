#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "framework/core/FastDelegate.h"
#include "framework/core/ThreadCheck.h"

namespace engine {

// Base of everything whose references the engine counts. The maker owns the first reference;
// factories give it to the autorelease pool, so that an object nobody keeps dies with the frame.
// Delegates to an engine object do nothing once it is gone. Only the main thread may touch one.
class Object : public WeakTarget {
public:
    Object() = default;
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    void retain() const {
        lussetBase::Threading::expectMainThread();
        ++m_references;
    }
    void release() const;
    // Releases one reference when the pool is drained, at the end of the frame.
    void autorelease() const;
    uint32_t getReferenceCount() const { return m_references; }

    // Runs once a frame while the scheduler has the object on its list.
    virtual void update(float dt) {}

private:
    mutable uint32_t m_references = 1;
};

// The one smart pointer for engine objects. It converts to a plain pointer, since that is what the
// engine's functions take.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : m_object(object) {
        if (m_object) {
            m_object->retain();
        }
    }
    Ref(const Ref& other) : Ref(other.m_object) {}
    Ref(Ref&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <class Other>
    Ref(const Ref<Other>& other) : Ref(static_cast<T*>(other.get())) {}
    ~Ref() {
        if (m_object) {
            m_object->release();
        }
    }

    Ref& operator=(Ref other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }

    // Takes over the reference that the maker of a new object owns.
    static Ref adopt(T* object) {
        Ref ref;
        ref.m_object = object;
        return ref;
    }

    T* get() const { return m_object; }
    T* operator->() const { return m_object; }
    operator T*() const { return m_object; }

private:
    T* m_object = nullptr;
};

// Hands an object out so that it dies with the frame unless somebody keeps it.
template <class T>
T* autoreleased(const Ref<T>& object) {
    object->retain();
    object->autorelease();
    return object;
}

// What factories are made of: a new T, initialised with the arguments and autoreleased, or null
// when its init() fails.
template <class T, class... Arguments>
T* make(Arguments&&... arguments) {
    const auto object = Ref<T>::adopt(new T());
    return object->init(std::forward<Arguments>(arguments)...) ? autoreleased(object) : nullptr;
}

// The same by another initialiser: makeBy<Sprite>(&Sprite::initWithFile, name).
template <class T, class Initialiser, class... Arguments>
T* makeBy(const Initialiser& initialise, Arguments&&... arguments) {
    const auto object = Ref<T>::adopt(new T());
    return std::invoke(initialise, object.get(), std::forward<Arguments>(arguments)...)
               ? autoreleased(object)
               : nullptr;
}

// Drops the references that autorelease() put off. The director does it after each frame.
void drainAutoreleasePool();

}  // namespace engine
