#pragma once

#include <compare>
#include <cstdint>

#include "framework/core/Clock.h"

namespace litesql {

// A moment in whole seconds since 1970. One made from 0, which is also what a missing value reads
// as, holds the current time.
class DateTime {
public:
    DateTime() : DateTime(0) {}
    explicit DateTime(int64_t seconds) : m_seconds(seconds ? seconds : Clock::wallSeconds()) {}

    int64_t timeStamp() const { return m_seconds; }

    friend auto operator<=>(const DateTime&, const DateTime&) = default;
    friend bool operator==(const DateTime&, const DateTime&) = default;
    friend auto operator<=>(const DateTime& time, int64_t seconds) {
        return time.m_seconds <=> seconds;
    }
    friend bool operator==(const DateTime& time, int64_t seconds) {
        return time.m_seconds == seconds;
    }

private:
    int64_t m_seconds;
};

}  // namespace litesql
