/*
 * Keeps one holder and the time it took the lock; no timer runs, so an old lock is dropped only
 * when isFree is asked.
 */
#include "ui/widgets/RZTapController.h"

#include "framework/core/Clock.h"

namespace {

constexpr int64_t kLongestLockMs = 3000;

}  // namespace

const void* RZTapController::s_caller = nullptr;
int64_t RZTapController::s_time = 0;

bool RZTapController::isFree() {
    if (s_caller && Clock::monotonicMilliseconds() - s_time >= kLongestLockMs) {
        s_caller = nullptr;
    }
    return !s_caller;
}

// Replaces any holder unasked, so callers must ask isFree first.
void RZTapController::take(const void* caller) {
    s_caller = caller;
    s_time = Clock::monotonicMilliseconds();
}

void RZTapController::release(const void* caller) {
    if (s_caller == caller) {
        s_caller = nullptr;
    }
}
