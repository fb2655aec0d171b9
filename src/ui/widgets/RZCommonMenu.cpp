#include "ui/widgets/RZCommonMenu.h"

#include <limits>

#include "framework/core/Clock.h"

namespace {

constexpr int64_t kNever = std::numeric_limits<int64_t>::min() / 2;
constexpr int64_t kTouchLockMs = 500;

}  // namespace

int64_t RZCommonMenu::s_touchLockTime = kNever;

void RZCommonMenu::setTouchLockTime() {
    s_touchLockTime = Clock::monotonicMilliseconds();
}

bool RZCommonMenu::isLockTime() {
    return Clock::monotonicMilliseconds() - s_touchLockTime < kTouchLockMs;
}
