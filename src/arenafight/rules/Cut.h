#pragma once

#include <algorithm>
#include <climits>
#include <cmath>

namespace arenafight {

// Drops what stands behind the point, and keeps the number within 32 bits.
inline int cut(double number) {
    return std::isnan(number) ? 0 : static_cast<int>(std::clamp<double>(number, INT_MIN, INT_MAX));
}

}  // namespace arenafight
