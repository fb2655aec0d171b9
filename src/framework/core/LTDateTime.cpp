/*
 * Turns time stamps into calendar fields and back at one process-wide offset from UTC. The offset
 * lives in an atomic, is set by setTimeDiff and is read whenever a value is made without an offset
 * of its own. Text and calendar fields first become a time stamp, and the constructors all end in
 * the one that takes a stamp and an offset. Existing values keep their fields when the offset
 * changes later.
 */
#include "framework/core/LTDateTime.h"

#include <atomic>
#include <charconv>

#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/ResultCode.h"

namespace lussetBase::util {

namespace {

constexpr int64_t kLastSecond = 253402300799;  // 9999/12/31 23:59:59
// Can't be mistaken for a real offset: readTimeDiff yields at most 86340 seconds either way, for
// 23:59.
constexpr int32_t kFollowDevice = INT32_MIN;

// Asks for the offset at that moment, so daylight saving time is counted where the zone has it.
int32_t deviceOffset(int64_t timeStamp) {
    const time_t moment = timeStamp;
    std::tm fields{};
    ::localtime_r(&moment, &fields);
    return static_cast<int32_t>(fields.tm_gmtoff);
}

// The decimal number that makes up the whole text, or -1.
int readNumber(std::string_view text) {
    // Stays -1 for an empty text, which from_chars rejects.
    int number = -1;
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stop == end ? number : -1;
}

bool readTimeDiff(std::string_view text, int32_t& seconds) {
    if (text.size() != 5 || (text[0] != '+' && text[0] != '-')) {
        return false;
    }
    const int hours = readNumber(text.substr(1, 2));
    const int minutes = readNumber(text.substr(3, 2));
    if (hours < 0 || hours > 23 || minutes < 0 || minutes > 59) {
        return false;
    }
    // "-0930" gives -(9 * 3600 + 30 * 60) = -34200.
    seconds = (text[0] == '-' ? -1 : 1) * (hours * 3600 + minutes * 60);
    return true;
}

std::atomic<int32_t>& timeDiff() {
    // Being local to the function, it is set up on first use, even by a value made before main.
    static std::atomic<int32_t> seconds = [] {
        int32_t seconds = 0;
        readTimeDiff(KorvelCommon::m_time_diff, seconds);
        return seconds;
    }();
    return seconds;
}

int64_t timeStampOf(int year, int month, int day, int hour, int minute, int second) {
    std::tm fields{};
    fields.tm_year = year - 1900;
    fields.tm_mon = month - 1;
    fields.tm_mday = day;
    fields.tm_hour = hour;
    fields.tm_min = minute;
    fields.tm_sec = second;
    // timegm reads the fields as UTC, so the offset is taken off again: 1970/01/01 09:00:00 at
    // +0900 gives 32400 - 32400 = 0.
    return ::timegm(&fields) - LTDateTime::getTimeDiffSeconds();
}

int64_t readDateTime(std::string_view text) {
    static constexpr struct {
        char separator;
        int smallest;
        int largest;
        bool mayBeEmpty;
    } kFields[] = {{'/', 1970, 9999, false}, {'/', 1, 12, false}, {' ', 1, 31, false},
                   {':', 0, 23, true},       {':', 0, 59, true},  {'\0', 0, 59, true}};
    // Days are checked only against 31, so 2023/02/31 passes and rolls over to March 3. Empty time
    // fields count as 0, but their separators must be there.
    int values[6];
    int* value = values;
    for (const auto& field : kFields) {
        const size_t end = field.separator ? text.find(field.separator) : text.size();
        if (end == std::string_view::npos) {
            return 0;
        }
        const std::string_view digits = text.substr(0, end);
        *value = digits.empty() && field.mayBeEmpty ? 0 : readNumber(digits);
        if (digits.size() > 4 || *value < field.smallest || *value > field.largest) {
            return 0;
        }
        ++value;
        // The last field ends at the end of the text, where end + 1 would go past it.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return timeStampOf(values[0], values[1], values[2], values[3], values[4], values[5]);
}

}  // namespace

int32_t LTDateTime::setTimeDiff(const char* text) {
    int32_t seconds = kFollowDevice;
    // A null text skips the reading, so the marker for the device's zone is what gets stored.
    if (text && !readTimeDiff(text, seconds)) {
        return LT_FAILURE;
    }
    timeDiff() = seconds;
    return LT_SUCCESS;
}

int32_t LTDateTime::getTimeDiffSeconds() {
    const int32_t seconds = timeDiff();
    return seconds == kFollowDevice ? deviceOffset(Clock::wallSeconds()) : seconds;
}

std::string LTDateTime::getTimeDiffString() {
    const int32_t seconds = getTimeDiffSeconds();
    // The sign is written separately, as zero hours would lose it: -1800 gives "-0030".
    const int minutes = std::abs(seconds) / 60;
    char text[16];
    std::snprintf(text, sizeof(text), "%c%02d%02d", seconds < 0 ? '-' : '+', minutes / 60,
                  minutes % 60);
    return text;
}

LTDateTime::LTDateTime() : LTDateTime(Clock::wallSeconds()) {}

LTDateTime::LTDateTime(int64_t timeStamp) : LTDateTime(timeStamp, getTimeDiffSeconds()) {}

LTDateTime::LTDateTime(int64_t timeStamp, int32_t offset) : m_timeStamp(timeStamp), m_fields{} {
    // The inner clamp keeps the addition from overflowing, the outer one keeps the fields within
    // 1970 to 9999. Stamp 0 at -18000 therefore shows 1970/01/01 00:00:00, while m_timeStamp stays
    // as given.
    const time_t local = std::clamp<int64_t>(
        std::clamp<int64_t>(timeStamp, INT32_MIN, kLastSecond) + offset, 0, kLastSecond);
    ::gmtime_r(&local, &m_fields);
}

LTDateTime::LTDateTime(int year, int month, int day, int hour, int minute, int second)
    : LTDateTime(timeStampOf(year, month, day, hour, minute, second)) {}

LTDateTime::LTDateTime(const std::string& text) : LTDateTime(readDateTime(text)) {}

LTDateTime LTDateTime::midnight() const {
    LTDateTime start = *this;
    // At 10:20:30 this takes off (10 * 60 + 20) * 60 + 30 = 37230 seconds. The date fields remain
    // valid, as the day doesn't change.
    start.m_timeStamp -= (int64_t{hour()} * 60 + minute()) * 60 + second();
    start.m_fields.tm_hour = start.m_fields.tm_min = start.m_fields.tm_sec = 0;
    return start;
}

LTDateTime LTDateTime::asDeviceLocale() const {
    // Uses the offset of this moment, not today's, so a summer date shows summer time even in
    // winter.
    return LTDateTime(m_timeStamp, deviceOffset(m_timeStamp));
}

std::string LTDateTime::toString() const {
    char text[32];
    std::strftime(text, sizeof(text), "%Y/%m/%d %H:%M:%S", &m_fields);
    return text;
}

}  // namespace lussetBase::util
