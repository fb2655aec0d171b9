/*
 * Works out a battle's whole numbers so that a result too great for 64 bits stops at the end of
 * the range; cut() and evaded() both build on scaled().
 */
#include "battle/rules/Numbers.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Quest {

int64_t scaled(int64_t value, double factor) {
    // The greatest double below 2^63, which is 2^63 - 1024. A limit of 2^63 itself would not fit
    // the cast.
    constexpr double kMost = 9223372036854774784.0;
    const double product = static_cast<double>(value) * factor;
    return std::isnan(product) ? 0 : static_cast<int64_t>(std::clamp(product, -kMost, kMost));
}

int64_t sumOf(int64_t a, int64_t b) {
    int64_t sum = 0;
    return !__builtin_add_overflow(a, b, &sum) ? sum
           : a > 0                             ? std::numeric_limits<int64_t>::max()
                                               : std::numeric_limits<int64_t>::min();
}

int64_t cut(int64_t damage, double share, int64_t amount) {
    const int64_t rest = share > 0 ? scaled(damage, 1 - share) : damage;
    return std::max<int64_t>(1, rest - std::max<int64_t>(0, amount));
}

int64_t evaded(int64_t damage, double share) {
    return share >= 1 ? 0 : std::max<int64_t>(1, scaled(damage, 1 - share));
}

}  // namespace Quest
