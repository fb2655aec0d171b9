#include "data/user/ClockChange.h"

#include <cmath>
#include <ctime>

#include "data/user/Login.h"
#include "framework/core/Clock.h"

namespace {

double secondsOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// By the phone's clock: it changes only when that is set. The monotonic one stands while the phone
// sleeps.
double startOfPhone() {
    const double slept = secondsOf(CLOCK_BOOTTIME) - secondsOf(CLOCK_MONOTONIC);
    return static_cast<double>(Clock::wallMicroseconds() - Clock::monotonicMicroseconds()) / 1e6 -
           slept;
}

double g_startAtLeaving = 0;

}  // namespace

void ClockChange::playerLeaves() {
    g_startAtLeaving = startOfPhone();
}

void ClockChange::playerReturns() {
    const int64_t forward = std::llround(startOfPhone() - g_startAtLeaving);
    Login::setServerTime(Login::getServerTime() - forward);
}
