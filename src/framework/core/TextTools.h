#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Small things done to texts; Utf8.h steps through them.
namespace UtilityForKorvel {

void strReplace(std::string& text, std::string_view from, std::string_view to);
// The parts between the delimiters, empty ones too.
std::vector<std::string> SplitString(std::string_view text, std::string_view delimiter);
// Without the given bytes at both ends.
std::string TrimString(std::string_view text, std::string_view bytes = " ");
void removeLineFeed(std::string& text);
// Widths in whole characters: those of one byte count half.
float getUTF8StrLenSingleByte(std::string_view text);
// For comparing what players type: full-width letters become plain and hiragana katakana.
std::string toNormalizeStr(std::string_view text);

// At least one digit and nothing else.
bool isDigits(std::string_view text);
// The number that a text begins with, rounded toward 0 and kept within the range; 0 without one.
int stringToInteger(const std::string& text);
int64_t stringToBigint(const std::string& text);
double stringToDouble(const std::string& text);
// In full-width digits.
std::string integerToZenkakuString(int64_t value);

// What follows the last "/", empty without one.
std::string stripFilenameFromURL(std::string_view url);
// Music is named by its ".ogg" file and played from the ".awb" one.
std::string convertFilenameOgg2Awb(std::string name);

}  // namespace UtilityForKorvel
