#pragma once

#include <algorithm>
#include <cstdlib>

namespace Quest {

// A number that has changed waits until the cause was seen, then grows for a moment.
class Pulse {
public:
    constexpr Pulse(int wait, int steps, float growth)
        : m_wait(wait), m_steps(steps), m_growth(growth) {}

    void start() { m_left = m_wait + 2 * m_steps; }
    bool isRunning() const { return m_left > 0; }
    // Its size in this tick.
    float next() {
        m_left = std::max(0, m_left - 1);
        const int step = std::max(0, m_steps - std::abs(m_left - m_steps));
        return 1 + m_growth * static_cast<float>(step);
    }

private:
    int m_wait;
    int m_steps;
    float m_growth;
    int m_left = 0;
};

}  // namespace Quest
