#pragma once

#include <compare>
#include <cstdint>
#include <ctime>
#include <string>

namespace lussetBase::util {

// A moment with its calendar fields at a fixed offset from UTC, normally the server's, whatever
// zone the device is in. Moments compare by their time alone.
class LTDateTime {
public:
    // The offset of all values made from now on, as "+0900"; null follows the device's zone.
    // LT_FAILURE changes nothing.
    static int32_t setTimeDiff(const char* text);
    // Seconds east of UTC.
    static int32_t getTimeDiffSeconds();
    static std::string getTimeDiffString();

    LTDateTime();  // now
    explicit LTDateTime(int64_t timeStamp);
    LTDateTime(int64_t timeStamp, int32_t offset);
    // Months count from 1; fields beyond their range roll over.
    LTDateTime(int year, int month, int day, int hour, int minute, int second);
    // Reads what toString() writes; any other text gives the time stamp 0.
    explicit LTDateTime(const std::string& text);

    void setTimeStamp(int64_t timeStamp) { *this = LTDateTime(timeStamp); }

    int64_t timeStamp() const { return m_timeStamp; }
    int year() const { return m_fields.tm_year + 1900; }
    int month() const { return m_fields.tm_mon + 1; }
    int day() const { return m_fields.tm_mday; }
    int hour() const { return m_fields.tm_hour; }
    int minute() const { return m_fields.tm_min; }
    int second() const { return m_fields.tm_sec; }
    int wday() const { return m_fields.tm_wday; }  // 0 is Sunday
    std::string toString() const;

    // The beginning of that day, at the same offset.
    LTDateTime midnight() const;

    // The same moment in UTC and in the device's zone.
    LTDateTime asUTC() const { return LTDateTime(m_timeStamp, 0); }
    LTDateTime asDeviceLocale() const;

    friend auto operator<=>(const LTDateTime& a, const LTDateTime& b) {
        return a.m_timeStamp <=> b.m_timeStamp;
    }
    friend bool operator==(const LTDateTime& a, const LTDateTime& b) {
        return a.m_timeStamp == b.m_timeStamp;
    }

private:
    int64_t m_timeStamp;
    std::tm m_fields;
};

}  // namespace lussetBase::util
