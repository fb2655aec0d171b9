/*
 * Bends the hit frames of an animation into at most ten rising ticks.
 */
#include "arenafight/data/FightFacts.h"

#include <algorithm>

namespace arenafight {

std::vector<int> readMarks(std::vector<int> frames) {
    constexpr size_t kMost = 10;
    constexpr int kLeastDistance = 2;
    constexpr int kWithoutMarks = 10;
    if (frames.empty()) {
        return {kWithoutMarks};
    }
    frames.resize(std::min(frames.size(), kMost));
    int least = 1;
    for (int& frame : frames) {
        // Marks that are too early or too close move later: 0, 1, 7 becomes 1, 3, 7.
        frame = std::max(frame, least);
        least = frame + kLeastDistance;
    }
    return frames;
}

}  // namespace arenafight
