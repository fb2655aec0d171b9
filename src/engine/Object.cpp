#include "engine/Object.h"

#include <vector>

#include "engine/Scheduler.h"

namespace engine {
namespace {

std::vector<const Object*>& pool() {
    static auto& objects = *new std::vector<const Object*>();
    return objects;
}

}  // namespace

Object::~Object() {
    // Still scheduled: a member of something else, or who was scheduled on the way to its end.
    if (m_references > 1) {
        Scheduler::instance().forget(this);
    }
}

void Object::release() const {
    // The last reference stays until the end: what is called on the way there may still take
    // others.
    if (m_references == 1) {
        delete this;
    } else {
        --m_references;
    }
}

void Object::autorelease() const {
    pool().push_back(this);
}

void drainAutoreleasePool() {
    static std::vector<const Object*> drained;
    while (!pool().empty()) {
        // What ends may put more into the pool.
        drained.swap(pool());
        for (const Object* object : drained) {
            object->release();
        }
        drained.clear();
    }
}

}  // namespace engine
