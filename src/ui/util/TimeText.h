#pragma once

#include <cstdint>
#include <string>

// Times and durations as screens show them. Dates are the server's, whatever zone the device is in.
namespace UtilityForDateTime {

// The time left in its largest unit ("3日"), or in its two largest ones.
std::string aboutLeftTimeStr(int64_t now, int64_t end);
std::string aboutLeftTimeStrDetail(int64_t now, int64_t end);
std::string timeStr(int64_t seconds);
// The time until an event starts or ends, with full-width digits. Empty once it has started, or
// before that.
std::string startingTimeStr(int64_t now, int64_t start);
std::string limitTimeStr(int64_t now, int64_t start, int64_t end);
// "03:12:45" until the next game day.
std::string getTimeLabelNextDayChange(int64_t now);
// For what ends soon: whole days, then "23:59" in hours and minutes, then seconds. Empty before the
// start.
std::string countdownStr(int64_t now, int64_t start, int64_t end);

// By a format of strftime.
std::string secondToTimeStr(int64_t time, const std::string& format);
// With the month's name, in a text for month, day and time (day, month and time in French).
std::string secondToTimeStrForForeign(int64_t time, const std::string& format);
// The one of the two that the player's language uses.
std::string dateStr(int64_t time, const std::string& format);

}  // namespace UtilityForDateTime
