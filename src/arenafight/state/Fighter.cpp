/*
 * Finds a fighter's largest timer and which one it is; without timers both answers are 0.
 */
#include "arenafight/state/Fighter.h"

#include <algorithm>

namespace arenafight {

double Fighter::largestTimer() const {
    double largest = 0;
    for (const double timer : timers) {
        largest = std::max(largest, timer);
    }
    return largest;
}

// Of equal ones the last.
size_t Fighter::largestTimerIndex() const {
    size_t index = 0;
    double largest = 0;
    for (size_t i = 0; i < timers.size(); ++i) {
        // With all timers at 0 this gives the last index.
        if (timers[i] >= largest) {
            largest = timers[i];
            index = i;
        }
    }
    return index;
}

}  // namespace arenafight
