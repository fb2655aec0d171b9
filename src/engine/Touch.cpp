/*
 * Converts touch places from a top-left origin to engine points and finds touches by id.
 */
#include "engine/Touch.h"

#include "engine/Director.h"

namespace engine {

Touch::Touch(int id, const Point& fromTopLeft)
    : m_id(id),
      m_start(Director::instance().convertToGL(fromTopLeft)),
      m_previous(m_start),
      m_location(m_start) {}

void Touch::moveTo(const Point& fromTopLeft) {
    // Has to come before the new place is stored, or getDelta() would be zero.
    m_previous = m_location;
    m_location = Director::instance().convertToGL(fromTopLeft);
}

Touch* findTouch(const TouchSet& touches, int id) {
    for (Touch* touch : touches) {
        if (touch->getId() == id) {
            return touch;
        }
    }
    return nullptr;
}

}  // namespace engine
