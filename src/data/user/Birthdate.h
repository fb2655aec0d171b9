#pragma once

#include <string>

// As the server groups players for the limits on purchases.
enum class BirthdateStatus {
    UNKNOWN = 0,
    ADULT = 1,
    MINOR = 2,
    UNDER_15 = 3,
};

struct Birthdate {
    int year = 0;
    int month = 0;
    int day = 0;

    // Eight digits, as "20000229"; any other length changes nothing.
    void setWithString(const std::string& text);
    // Whether there may be such a day; the year doesn't count for February.
    bool isValid() const;
};
