/*
 * Raises a number towards its target by one step per frame, with a looping sound from the first
 * step until a step finds the target reached.
 */
#include "scenes/questresult/ResultCounter.h"

#include <algorithm>
#include <utility>

#include "sound/SoundManager.h"

namespace {

constexpr int kCountFrames = 60;

}  // namespace

void ResultCounter::begin(int64_t target) {
    m_shown = 0;
    m_target = target;
}

void ResultCounter::finish() {
    m_shown = m_target;
    stopSound();
}

bool ResultCounter::step() {
    if (isDone()) {
        stopSound();
        return false;
    }
    if (!std::exchange(m_isSounding, true)) {
        m_sound = SoundManager::playLoopSE("se_system_gauge.ogg");
    }
    // The 1 moves small targets too. A target of 600 goes up by 11 and takes 55 frames.
    m_shown = std::min(m_shown + m_target / kCountFrames + 1, m_target);
    return true;
}

void ResultCounter::stopSound() {
    if (std::exchange(m_isSounding, false)) {
        SoundManager::stopSE(m_sound);
    }
}
