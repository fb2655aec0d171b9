#pragma once

#include <vector>

#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

// One finger from its landing to its end; the same object all the way.
class Touch : public Object {
public:
    Touch() = default;
    // A touch made by hand. Places are design points with the origin at the top left, as the
    // screen counts them.
    Touch(int id, const Point& fromTopLeft);

    int getId() const { return m_id; }
    // The getters answer in the engine's points, y up.
    const Point& getLocation() const { return m_location; }
    const Point& getPreviousLocation() const { return m_previous; }
    const Point& getStartLocation() const { return m_start; }
    Point getDelta() const { return m_location - m_previous; }

    void moveTo(const Point& fromTopLeft);

private:
    int m_id = 0;
    Point m_start;
    Point m_previous;
    Point m_location;
};

// Fingers in the order in which they landed.
using TouchSet = std::vector<Touch*>;
Touch* findTouch(const TouchSet& touches, int id);

}  // namespace engine
