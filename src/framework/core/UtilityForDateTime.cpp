/*
 * Answers questions about days and periods in seconds, leaving the clock to Clock and the calendar
 * to LTDateTime. Days that do not begin at midnight are found by moving the time back by their
 * starting hour, taking that midnight and adding the hour again.
 */
#include "framework/core/UtilityForDateTime.h"

#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"

using lussetBase::util::LTDateTime;

namespace UtilityForDateTime {

namespace {

constexpr int64_t kHour = 3600;
constexpr int64_t kDay = 24 * kHour;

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

bool isSameDay(int64_t a, int64_t b) {
    return LTDateTime(a).midnight().timeStamp() == LTDateTime(b).midnight().timeStamp();
}

bool isToday(int64_t time) {
    return isSameDay(time, getCurrentSecond());
}

int64_t getTodayEventTime() {
    constexpr int64_t kNoon = 12 * kHour;
    // At 09:00 on the 5th, twelve hours earlier is still the 4th, so the result is noon on the
    // 4th.
    return LTDateTime(getCurrentSecond() - kNoon).midnight().timeStamp() + kNoon;
}

bool isTodayEventTime(int64_t time) {
    const int64_t noon = getTodayEventTime();
    // The next noon already belongs to the next day.
    return time >= noon && time < noon + kDay;
}

int64_t getGameDayStart(int64_t time) {
    constexpr int64_t kStart = 4 * kHour;
    // 03:00 on the 5th thus belongs to the game day that began at 04:00 on the 4th.
    return LTDateTime(time - kStart).midnight().timeStamp() + kStart;
}

bool isDayChanged(int64_t a, int64_t b) {
    return getGameDayStart(a) != getGameDayStart(b);
}

int64_t getSecondsUntilNextDayChange(int64_t time) {
    // At 03:00 this gives 3600; exactly at the change it gives a whole day, not 0.
    return getGameDayStart(time) + kDay - time;
}

int64_t getUnsetTime() {
    constexpr int64_t kStartOf1999 = 915'148'800;  // in UTC
    return kStartOf1999 - LTDateTime::getTimeDiffSeconds();
}

int64_t timeStrToSecond(const std::string& text) {
    return LTDateTime(text).timeStamp();
}

bool inPeriodTimeStamp(int64_t time, int64_t start) {
    return time >= start || start == getUnsetTime();
}

bool inPeriodTimeStamp(int64_t time, int64_t start, int64_t end) {
    // The last second counts as inside, unlike in isTodayEventTime().
    return inPeriodTimeStamp(time, start) && (time <= end || end == getUnsetTime());
}

}  // namespace UtilityForDateTime
