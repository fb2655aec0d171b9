#pragma once

#include <cstdint>
#include <string>

// Times and durations as screens show them. Dates are the server's, whatever zone the device is in.
namespace UtilityForDateTime {

// The time left in its largest unit ("3日"), or in its two largest ones.
std::string aboutLeftTimeStr(int64_t now, int64_t end);
std::string aboutLeftTimeStrDetail(int64_t now, int64_t end);
std::string timeStr(int64_t seconds);
// "03:12:45" until the next game day.
std::string getTimeLabelNextDayChange();

// By a format of strftime.
std::string secondToTimeStr(int64_t time, const std::string& format);
// With the month's name, in a text for month, day and time (day, month and time in French).
std::string secondToTimeStrForForeign(int64_t time, const std::string& format);

}  // namespace UtilityForDateTime
