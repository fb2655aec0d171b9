#pragma once

#include <cstdint>
#include <string>

// Days and periods; dates held as numbers are in PackedDate.h. Times are the seconds of the
// device's clock; days and hours are those of the server's offset.
namespace UtilityForDateTime {

int64_t getCurrentSecond();
double getCurrentMillisecond();

// ---- days ----
// Today's midnight.
int64_t getTodaySecond();
bool isSameDay(int64_t a, int64_t b);
bool isToday(int64_t time);
// The last noon, at which the days of events begin.
int64_t getTodayEventTime();
bool isTodayEventTime(int64_t time);
// When the game day began that the time lies in: the last 04:00.
int64_t getGameDayStart(int64_t time);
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

}  // namespace UtilityForDateTime
