#pragma once

#include <cmath>

// Where an animation stands, and how it goes on from frame to frame.
struct SSPlayback {
    enum class Outcome { Goes, Jumped, Ended };

    float position = 0;  // in frames
    float step = 1;      // backwards below 0
    int loopLimit = 0;   // 0 is for ever
    int loopCount = 0;

    int frame() const { return static_cast<int>(position); }
    bool isFinished() const { return loopLimit > 0 && loopCount >= loopLimit; }

    // Moves by a number of frames and tells of each one that it enters. A listener that sets the
    // position itself answers true, and the way ends there.
    template <class Enter>
    Outcome advance(float distance, int frameCount, const Enter& enter) {
        const float target = position + distance * step;
        if (frameCount <= 0 || !std::isfinite(target)) {
            return Outcome::Goes;
        }
        const float whole = std::floor(target);
        const int direction = step < 0 ? -1 : 1;
        int left = static_cast<int>(std::abs(whole - std::floor(position)));
        int current = frame();
        while (left-- > 0) {
            int next = current + direction;
            if (next < 0 || next >= frameCount) {
                ++loopCount;
                if (isFinished()) {
                    position = static_cast<float>(current) + target - whole;
                    return Outcome::Ended;
                }
                next = direction > 0 ? 0 : frameCount - 1;
            }
            current = next;
            if (enter(current)) {
                return Outcome::Jumped;
            }
        }
        position = static_cast<float>(current) + target - whole;
        return Outcome::Goes;
    }
};
