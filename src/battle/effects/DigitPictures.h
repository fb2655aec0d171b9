#pragma once

#include <algorithm>
#include <string>

#include "ui/animation/RZSSPlayer.h"

namespace Quest {

constexpr int64_t MOST_SHOWN = 999'999'999'999'999;

inline std::string shownDigits(int64_t number) {
    return std::to_string(std::clamp<int64_t>(number, 0, MOST_SHOWN));
}

// Writes a number into an animation that has a part for each digit, from the units on. Both are
// asked with the place: which picture stands there, and which one is to. A place that the number
// doesn't reach has the digit -1.
template <class Placeholder, class Picture>
RZSSTextureChangeData digitPictures(int64_t number, int places, const Placeholder& placeholderAt,
                                    const Picture& pictureOf) {
    const std::string digits = shownDigits(number);
    const auto count = static_cast<int>(digits.size());
    RZSSTextureChangeData changes;
    for (int place = 0; place < places; ++place) {
        const int digit = place < count ? digits[static_cast<size_t>(count - 1 - place)] - '0' : -1;
        changes.emplace_back(placeholderAt(place), pictureOf(place, digit));
    }
    return changes;
}

// Many animations call a place by the power of ten that it stands for.
inline std::string zeros(int place) {
    return std::string(static_cast<size_t>(place), '0');
}

}  // namespace Quest
