#include "ui/elements/BattleClock.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kLongestFrame = 1;
// Frames as long as a tick don't add up exactly.
constexpr double kTolerance = 0.001;

}  // namespace

void BattleClock::addFrame(float seconds) {
    m_time += std::clamp(seconds, 0.0f, kLongestFrame);
}

bool BattleClock::takeTick() {
    if (m_time < m_tick * (1 - kTolerance)) {
        return false;
    }
    m_time -= m_tick;
    return true;
}

void BattleClock::dropRest() {
    m_time = std::fmod(std::max(0.0, m_time), m_tick);
}
