/*
 * Turns seconds into texts for durations and dates. Most durations go through one helper that
 * finds the largest unit, with plain or full-width digits as the caller chooses, while the clocks
 * do their own division. Dates are shifted to the server's zone before they are split into fields,
 * and the language picks the way they are written.
 */
#include "ui/util/TimeText.h"

#include <algorithm>
#include <ctime>

#include "framework/core/LTDateTime.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "framework/core/UtilityForDateTime.h"
#include "text/RZLanguage.h"
#include "text/common.h"

using rzresource::StringResource;
using UtilityForKorvel::integerToZenkakuString;

namespace UtilityForDateTime {

namespace {

constexpr int64_t kMinute = 60;
constexpr int64_t kHour = 60 * kMinute;
constexpr int64_t kDay = 24 * kHour;

using Digits = std::string (*)(int64_t);

// The type Digits selects the overload of std::to_string for int64_t. The number goes in as a
// string, so the unit's text needs a place for one.
std::string amount(const StringResource& unit, int64_t number, Digits digits = std::to_string) {
    return formatText(unit.get(), digits(number));
}

// The borders are strict and the units rounded down: exactly one day reads as 24 hours, exactly
// one hour as 60 minutes, and 59 seconds as 0 minutes.
std::string largestUnit(int64_t seconds, Digits digits) {
    return seconds > kDay    ? amount(rzresource::common::DAY, seconds / kDay, digits)
           : seconds > kHour ? amount(rzresource::common::HOUR, seconds / kHour, digits)
                             : amount(rzresource::common::MINUTE, seconds / kMinute, digits);
}

std::tm serverTime(int64_t time) {
    // With the offset added beforehand, gmtime_r yields the server's fields and the device's zone
    // plays no part.
    const time_t shifted = time + lussetBase::util::LTDateTime::getTimeDiffSeconds();
    std::tm fields{};
    gmtime_r(&shifted, &fields);
    return fields;
}

}  // namespace

std::string timeStr(int64_t seconds) {
    return largestUnit(seconds, std::to_string);
}

std::string startingTimeStr(int64_t now, int64_t start) {
    return now < start ? largestUnit(start - now, integerToZenkakuString) : "";
}

std::string limitTimeStr(int64_t now, int64_t start, int64_t end) {
    // Held at 0 after the end, so an event that is over reads 0 minutes and not a negative time.
    return now < start ? "" : largestUnit(std::max<int64_t>(end - now, 0), integerToZenkakuString);
}

std::string countdownStr(int64_t now, int64_t start, int64_t end) {
    const int64_t left = std::max<int64_t>(end - now, 0);
    // Unlike in largestUnit, exactly one day already counts as a day. Below that, 86399 seconds
    // give "23:59", 60 give "00:01", and 59 are shown as seconds.
    return now < start      ? ""
           : left >= kDay   ? amount(rzresource::common::DAY, left / kDay, integerToZenkakuString)
           : left < kMinute ? amount(rzresource::common::SECOND, left, integerToZenkakuString)
                            : formatText("%02d:%02d", static_cast<int>(left / kHour),
                                         static_cast<int>(left % kHour / kMinute));
}

std::string aboutLeftTimeStr(int64_t now, int64_t end) {
    return timeStr(std::max<int64_t>(end - now, 0));
}

std::string aboutLeftTimeStrDetail(int64_t now, int64_t end) {
    const int64_t left = std::max<int64_t>(end - now, 0);
    std::string text = timeStr(left);
    // Follows the borders of timeStr, so that the second unit fits the first: 90000 seconds give 1
    // day and 1 hour, 5400 give 1 hour and 30 minutes. One day and ten minutes stays at 1 day, as
    // minutes are only added up to a day.
    if (left > kDay && left % kDay >= kHour) {
        text += amount(rzresource::common::HOUR, left % kDay / kHour);
    } else if (left > kHour && left <= kDay && left % kHour >= kMinute) {
        text += amount(rzresource::common::MINUTE, left % kHour / kMinute);
    }
    return text;
}

std::string getTimeLabelNextDayChange(int64_t now) {
    const int64_t left = getSecondsUntilNextDayChange(now);
    return formatText("%02d:%02d:%02d", left / kHour, left / kMinute % 60, left % 60);
}

std::string secondToTimeStr(int64_t time, const std::string& format) {
    const std::tm fields = serverTime(time);
    char text[200];
    // strftime answers the length it wrote, or 0 if the result doesn't fit, which makes an empty
    // string.
    return {text, std::strftime(text, sizeof(text), format.c_str(), &fields)};
}

std::string secondToTimeStrForForeign(int64_t time, const std::string& format) {
    constexpr const char* kEnglish[] = {"Jan.", "Feb.", "Mar.",  "Apr.", "May",  "June",
                                        "July", "Aug.", "Sept.", "Oct.", "Nov.", "Dec."};
    constexpr const char* kFrench[] = {"janv.", "févr.", "mars",  "avr.", "mai",  "juin",
                                       "juil.", "août",  "sept.", "oct.", "nov.", "déc."};
    const std::tm fields = serverTime(time);
    const std::string day = std::to_string(fields.tm_mday);
    const std::string clock = secondToTimeStr(time, "%R");
    // tm_mon runs from 0 to 11 and serves as the index. The 3rd of March at 09:05 puts in "3",
    // "mars", "09:05" for French and "Mar.", "3", "09:05" for the others.
    return RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_FRENCH
               ? formatText(format, day, kFrench[fields.tm_mon], clock)
               : formatText(format, kEnglish[fields.tm_mon], day, clock);
}

// The caller's format must suit the language: codes of strftime for Japanese and Korean, a text
// with three places for the others.
std::string dateStr(int64_t time, const std::string& format) {
    const auto language = RZLanguage::getCurrentLanguage();
    const bool isAsian =
        language == RZLanguage::LANGUAGE_JAPANESE || language == RZLanguage::LANGUAGE_KOREAN;
    return isAsian ? secondToTimeStr(time, format) : secondToTimeStrForForeign(time, format);
}

}  // namespace UtilityForDateTime
