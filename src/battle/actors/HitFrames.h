#pragma once

#include <vector>

namespace Quest {

// The frames of a motion at which it strikes, ascending. A tap is good from the frame after the
// start.
struct HitFrames {
    std::vector<int> frames;
    int start = 0;
    int finish = 0;

    int count() const { return static_cast<int>(frames.size()); }
    // The frame of a hit, counted back from the last one, which is 1; -1 for more than there are.
    int fromEnd(int number) const {
        return number <= count() ? frames[frames.size() - number] : -1;
    }
};

}  // namespace Quest
