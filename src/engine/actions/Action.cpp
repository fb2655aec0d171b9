/*
 * Keeps the time of interval actions and passes their progress to update().
 */
#include "engine/actions/Action.h"

#include <algorithm>

namespace engine {

bool IntervalAction::initWithDuration(float duration) {
    m_duration = std::max(duration, 0.0f);
    return true;
}

void IntervalAction::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    m_elapsed = 0;
    m_hasStarted = false;
    m_isDone = false;
}

void IntervalAction::step(float dt) {
    m_elapsed += m_hasStarted ? dt : 0;
    m_hasStarted = true;
    m_isDone = m_elapsed + kTolerance >= m_duration;
    // A duration of 0 is done at the first step, so nothing is divided by zero.
    update(m_isDone ? 1 : m_elapsed / m_duration);
}

}  // namespace engine
