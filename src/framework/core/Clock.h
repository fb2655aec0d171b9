#pragma once

#include <cstdint>

// The only reader of the device's clocks. Dates come from the wall clock, durations (fades, waits,
// guards) from the monotonic one. A test can hold both and move them by hand.
class Clock {
public:
    static int64_t wallMicroseconds();
    static int64_t wallSeconds() { return wallMicroseconds() / 1'000'000; }
    static int64_t monotonicMicroseconds();
    static int64_t monotonicMilliseconds() { return monotonicMicroseconds() / 1'000; }
    // The monotonic clock with the time that the device has slept, which it leaves out otherwise.
    static int64_t sleeplessMicroseconds();
    // The monotonic clock that no test holds, for what the work of a frame costs.
    static int64_t runningMicroseconds();

    // From now on the wall clock stands at the given time and both clocks only move by advance().
    static void hold(int64_t wallMicroseconds);
    static void advance(int64_t microseconds);
    static void release();
};
