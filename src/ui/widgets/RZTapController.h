#pragma once

#include <cstdint>

// The lock that lets only one menu of the game follow a finger, so that two buttons never act at
// once. A lock that was forgotten ends after three seconds.
class RZTapController {
public:
    static bool isFree();
    static void take(const void* caller);
    // Does nothing unless the caller holds the lock.
    static void release(const void* caller);

private:
    static const void* s_caller;
    static int64_t s_time;
};
