/*
 * Cuts a birthdate out of eight characters and checks it against fixed ranges.
 */
#include "data/user/Birthdate.h"

#include <cstdlib>

void Birthdate::setWithString(const std::string& text) {
    if (text.size() == 8) {
        year = std::atoi(text.substr(0, 4).c_str());
        month = std::atoi(text.substr(4, 2).c_str());
        day = std::atoi(text.substr(6, 2).c_str());
    }
}

bool Birthdate::isValid() const {
    static constexpr int kLengths[] = {31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    // The month is tested before it indexes the table, so 0 or 13 never reads outside it.
    return year >= 1850 && year <= 2100 && month >= 1 && month <= 12 && day >= 1 &&
           day <= kLengths[month - 1];
}
