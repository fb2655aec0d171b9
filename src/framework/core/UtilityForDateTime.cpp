#include "framework/core/UtilityForDateTime.h"

#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"

using lussetBase::util::LTDateTime;

namespace UtilityForDateTime {

namespace {

constexpr int64_t kHour = 3600;
constexpr int64_t kDay = 24 * kHour;
constexpr int kDayChangeHour = 4;

}  // namespace

int64_t getCurrentSecond() {
    return Clock::wallSeconds();
}

double getCurrentMillisecond() {
    return static_cast<double>(Clock::wallMicroseconds()) / 1000;
}

int64_t getTodaySecond() {
    return LTDateTime().midnight().timeStamp();
}

bool isToday(int64_t time) {
    const int64_t today = getTodaySecond();
    return time >= today && time < today + kDay;
}

int64_t getTodayEventTime() {
    constexpr int64_t kNoon = 12 * kHour;
    return LTDateTime(getCurrentSecond() - kNoon).midnight().timeStamp() + kNoon;
}

bool isTodayEventTime(int64_t time) {
    const int64_t noon = getTodayEventTime();
    return time >= noon && time < noon + kDay;
}

bool isDayChanged(int64_t a, int64_t b) {
    const auto gameDay = [](int64_t time) {
        return LTDateTime(time - kDayChangeHour * kHour).midnight();
    };
    return gameDay(a) != gameDay(b);
}

int64_t getSecondsUntilNextDayChange(int64_t time) {
    const LTDateTime now(time);
    const int daysOn = now.hour() < kDayChangeHour ? 0 : 1;
    return LTDateTime(now.year(), now.month(), now.day() + daysOn, kDayChangeHour, 0, 0)
               .timeStamp() -
           time;
}

int64_t getUnsetTime() {
    return timeStrToSecond("1999/01/01 00:00:00");
}

int64_t timeStrToSecond(const std::string& text) {
    return LTDateTime(text).timeStamp();
}

bool inPeriodTimeStamp(int64_t time, int64_t start) {
    return time >= start || start == getUnsetTime();
}

bool inPeriodTimeStamp(int64_t time, int64_t start, int64_t end) {
    return inPeriodTimeStamp(time, start) && (time <= end || end == getUnsetTime());
}

}  // namespace UtilityForDateTime
