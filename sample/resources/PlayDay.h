#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Dates of the made-up rows may count from the day on which somebody plays: "+3d" begins three days
// after it, "-2d" lies behind, "+20h" in its evening. Game days begin at four in the morning.
namespace PlayDay {

// When today began. It stays so, also if a phone's clock is held at another time later.
int64_t start();

bool isRelative(std::string_view cell);
// As the tables hold it: seconds, but a number such as 20240131 in columns named "…Date".
int64_t valueOf(std::string_view cell, std::string_view column);

}  // namespace PlayDay
