/*
 * Remembers when the lock was set and compares that with a monotonic clock.
 */
#include "ui/widgets/RZCommonMenu.h"

#include "framework/core/Clock.h"

namespace {

constexpr int64_t kTouchLockMs = 500;

}  // namespace

// Starts a full lock time before zero, so that nothing is locked at clock 0.
int64_t RZCommonMenu::s_touchLockTime = -kTouchLockMs;

void RZCommonMenu::setTouchLockTime() {
    s_touchLockTime = Clock::monotonicMilliseconds();
}

bool RZCommonMenu::isLockTime() {
    return Clock::monotonicMilliseconds() - s_touchLockTime < kTouchLockMs;
}
