#pragma once

#include <algorithm>
#include <ctime>
#include <functional>
#include <limits>

// How long something takes by the clock of this thread, whose time nobody else on the machine can
// take. Of several tries the best one counts: other programs take the processor's memory away.
inline double bestSeconds(const std::function<void()>& steps, int tries = 5) {
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
    };
    double best = std::numeric_limits<double>::max();
    for (int i = 0; i < tries; ++i) {
        const double start = now();
        steps();
        best = std::min(best, now() - start);
    }
    return best;
}
