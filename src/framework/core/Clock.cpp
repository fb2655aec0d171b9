#include "framework/core/Clock.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>

namespace {

std::atomic<bool> g_isHeld{false};
std::atomic<int64_t> g_heldWall{0};
std::atomic<int64_t> g_heldMonotonic{0};
// How far a held clock has run ahead: the monotonic one never goes back.
std::atomic<int64_t> g_ahead{0};

template <class Source>
int64_t microsecondsOf() {
    return std::chrono::duration_cast<std::chrono::microseconds>(Source::now().time_since_epoch())
        .count();
}

}  // namespace

int64_t Clock::wallMicroseconds() {
    return g_isHeld ? g_heldWall.load() : microsecondsOf<std::chrono::system_clock>();
}

int64_t Clock::monotonicMicroseconds() {
    return g_isHeld ? g_heldMonotonic.load() : runningMicroseconds() + g_ahead;
}

int64_t Clock::sleeplessMicroseconds() {
    timespec sinceStart{};
    clock_gettime(CLOCK_BOOTTIME, &sinceStart);
    const double slept = static_cast<double>(sinceStart.tv_sec) +
                         static_cast<double>(sinceStart.tv_nsec) / 1e9 -
                         static_cast<double>(runningMicroseconds()) / 1e6;
    return monotonicMicroseconds() + std::llround(slept) * 1'000'000;
}

int64_t Clock::runningMicroseconds() {
    return microsecondsOf<std::chrono::steady_clock>();
}

void Clock::hold(int64_t wallMicroseconds) {
    g_heldMonotonic = monotonicMicroseconds();
    g_heldWall = wallMicroseconds;
    g_isHeld = true;
}

void Clock::advance(int64_t microseconds) {
    g_heldWall += microseconds;
    g_heldMonotonic += microseconds;
}

void Clock::release() {
    if (g_isHeld) {
        g_ahead = std::max<int64_t>(g_ahead, g_heldMonotonic - runningMicroseconds());
    }
    g_isHeld = false;
}
