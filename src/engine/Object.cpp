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
    // Only a member of something else can end while others count on it.
    if (m_references > 1) {
        Scheduler::instance().forget(this);
    }
}

void Object::release() const {
    if (--m_references == 0) {
        delete this;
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
