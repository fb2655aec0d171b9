#pragma once

#include <cstdint>
#include <string>

namespace lussetBase::util {
class LTDateTime;
}

// Days, periods and the packed dates of the master data. Times are the seconds of the device's
// clock; days and hours are those of the server's offset. A game day begins at 04:00.
namespace UtilityForDateTime {

int64_t getCurrentSecond();
double getCurrentMillisecond();

// ---- days ----
// Today's midnight.
int64_t getTodaySecond();
bool isToday(int64_t time);
// The last noon, at which the days of events begin.
int64_t getTodayEventTime();
bool isTodayEventTime(int64_t time);
// Whether the two lie in different game days.
bool isDayChanged(int64_t a, int64_t b);
int64_t getSecondsUntilNextDayChange(int64_t time);

// ---- periods; both ends belong to them, and one that is unset is open ----
// How tables write a time that was never set, as seconds.
int64_t getUnsetTime();
// 0 for anything but "2024/01/31 12:00:00".
int64_t timeStrToSecond(const std::string& text);
bool inPeriodTimeStamp(int64_t time, int64_t start);
bool inPeriodTimeStamp(int64_t time, int64_t start, int64_t end);

// ---- packed dates (20240131) and times (123456) ----
// A date of 0 or less is today, a time of 0 or less the day's first or last second. -1 when neither
// is set and the day of the week (below 0) isn't either.
int64_t convertStartDateTimeToTime(int date, int time, int dayOfWeek);
int64_t convertDateTimeToTime(int date, int time, int dayOfWeek);
// Takes 0 as it is; -1 when one is negative.
int64_t convertDateTimeToTimeNoDefault(int date, int time);
int convertHMSToTime(int time);
std::string getDBDateString(const lussetBase::util::LTDateTime& time);
std::string getDBTimeString(const lussetBase::util::LTDateTime& time);

}  // namespace UtilityForDateTime
