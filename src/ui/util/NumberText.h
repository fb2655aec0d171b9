#pragma once

#include <cstdint>
#include <string>

// Numbers as screens show them. Plain ones are std::to_string; formatText puts them into the texts
// of the tables.
namespace UtilityForKorvel {

// Groups of three, with the language's separator or another one.
std::string delimit(const std::string& digits);
std::string delimit(const std::string& digits, char separator);
// "999999999+" when there are more than nine digits.
std::string bigintToString10Digits(int64_t value);
// "12,000円".
std::string yenText(int yen);
// Six significant digits.
std::string doubleToString(double value);
// "10.0 KB".
std::string convertFileSizeStringWithUnit(int64_t bytes);
// For digit pictures in which "." and "/" show the units of large numbers.
std::string& strReplaceUnitsForNumbers(std::string& text);

// One or two: how many decimals say something.
int getDecimalCount(double value);
// Rounded down to so many decimals.
double floorWithDecimalCountLf(double value, int decimals);

// The text, or that of the tables for "none".
std::string checkContentNone(const std::string& text);

}  // namespace UtilityForKorvel
