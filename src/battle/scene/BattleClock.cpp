/*
 * Saves up the time of frames and hands it out in ticks of 1/45 s; what is left over counts
 * towards the next frame.
 */
#include "battle/scene/BattleClock.h"

#include <algorithm>
#include <cmath>

#include "battle/flow/BattleRun.h"

namespace Quest {
namespace {

constexpr double kTick = 1.0 / BattleRun::TICKS_PER_SECOND;
constexpr float kLongestFrame = 1;
// Frames of 1/45 s don't add up exactly.
constexpr double kTolerance = kTick / 1000;

}  // namespace

void BattleClock::addFrame(float seconds) {
    // A longer frame counts as one second, so that a long halt brings about 45 ticks at most.
    m_time += std::clamp(seconds, 0.0f, kLongestFrame);
}

bool BattleClock::takeTick() {
    if (m_time < kTick - kTolerance) {
        return false;
    }
    m_time -= kTick;
    return true;
}

// Whole ticks still owed are lost and the fraction stays: 0.05 s leaves about 0.0056 s. The
// tolerance in takeTick() can leave the time just below zero, hence the max().
void BattleClock::dropRest() {
    m_time = std::fmod(std::max(0.0, m_time), kTick);
}

}  // namespace Quest
