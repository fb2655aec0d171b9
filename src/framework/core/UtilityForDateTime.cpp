#include "framework/core/UtilityForDateTime.h"

#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/TextFormat.h"

using lussetBase::util::LTDateTime;

namespace UtilityForDateTime {

namespace {

constexpr int64_t kHour = 3600;
constexpr int64_t kDay = 24 * kHour;
constexpr int kDayChangeHour = 4;
constexpr int kLastSecond = 235959;

int64_t unpack(const LTDateTime& day, int time) {
    return LTDateTime(day.year(), day.month(), day.day(), time / 10000, time / 100 % 100,
                      time % 100)
        .timeStamp();
}

int64_t unpack(int date, int time, int dayOfWeek, int defaultTime) {
    if (date <= 0 && time <= 0 && dayOfWeek < 0) {
        return -1;
    }
    const LTDateTime day =
        date <= 0 ? LTDateTime() : LTDateTime(date / 10000, date / 100 % 100, date % 100, 0, 0, 0);
    return unpack(day, time <= 0 ? defaultTime : time);
}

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

int64_t convertStartDateTimeToTime(int date, int time, int dayOfWeek) {
    return unpack(date, time, dayOfWeek, 0);
}

int64_t convertDateTimeToTime(int date, int time, int dayOfWeek) {
    return unpack(date, time, dayOfWeek, kLastSecond);
}

int64_t convertDateTimeToTimeNoDefault(int date, int time) {
    return date < 0 || time < 0
               ? -1
               : unpack(LTDateTime(date / 10000, date / 100 % 100, date % 100, 0, 0, 0), time);
}

int convertHMSToTime(int time) {
    return time / 10000 * 3600 + time / 100 % 100 * 60 + time % 100;
}

std::string getDBDateString(const LTDateTime& time) {
    return formatText("%04d%02d%02d", time.year(), time.month(), time.day());
}

std::string getDBTimeString(const LTDateTime& time) {
    return formatText("%02d%02d%02d", time.hour(), time.minute(), time.second());
}

}  // namespace UtilityForDateTime
