/*
 * Edits, splits, measures and converts short texts. The functions share no state, and those that
 * need whole characters go through Utf8Stepper, which drops malformed bytes from the result of
 * toNormalizeStr() and from the width. The others work on single bytes. Number parsing relies on
 * strtod and strtoll, so leading spaces and trailing text are accepted; isDigits() is the strict
 * test.
 */
#include "framework/core/TextTools.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "framework/core/Utf8.h"

namespace UtilityForKorvel {

namespace {

// Both alphabets lie in the same order as their counterparts, so a fixed distance converts them:
// 0xFF21 becomes 0x41, "A", and 0x3042 becomes 0x30A2. The wide space lies outside that row and is
// handled by itself.
char32_t normalized(char32_t character) {
    constexpr char32_t kFullWidth = 0xFEE0;
    constexpr char32_t kKatakana = 0x60;
    if (character >= 0xFF01 && character <= 0xFF5E) {
        return character - kFullWidth;
    }
    if (character >= 0x3041 && character <= 0x3093) {
        return character + kKatakana;
    }
    return character == 0x3000 ? U' ' : character;
}

}  // namespace

void strReplace(std::string& text, std::string_view from, std::string_view to) {
    // An empty text is found everywhere without moving the search on, so the loop would never end.
    if (from.empty()) {
        return;
    }
    std::string result;
    size_t start = 0;
    for (size_t found; (found = text.find(from, start)) != std::string::npos;
         start = found + from.size()) {
        // Results go to a second string, so inserted text is not searched again: replacing "a" by
        // "aa" ends.
        result.append(text, start, found - start) += to;
    }
    text = result.append(text, start);
}

std::vector<std::string> SplitString(std::string_view text, std::string_view delimiter) {
    std::vector<std::string> parts;
    size_t start = 0;
    for (size_t end; (end = text.find(delimiter, start)) != std::string_view::npos;
         start = end + delimiter.size()) {
        parts.emplace_back(text.substr(start, end - start));
    }
    // The rest is always added, so "a,,b" gives three parts and an empty text gives one empty
    // part.
    parts.emplace_back(text.substr(start));
    return parts;
}

// The bytes are a set in which order means nothing, not a word to be cut off.
std::string TrimString(std::string_view text, std::string_view bytes) {
    const size_t first = text.find_first_not_of(bytes);
    return first == std::string_view::npos
               ? std::string()
               : std::string(text.substr(first, text.find_last_not_of(bytes) - first + 1));
}

void removeLineFeed(std::string& text) {
    std::erase_if(text, [](char c) { return c == '\n' || c == '\r'; });
}

float getUTF8StrLenSingleByte(std::string_view text) {
    constexpr char32_t kByteOrderMark = 0xFEFF;
    float width = 0;
    for (Utf8Stepper stepper(text); stepper.next();) {
        // The mark is invisible and takes no width. One letter and one kanji make 1.5.
        if (stepper.character() != kByteOrderMark) {
            width += stepper.bytes().size() == 1 ? 0.5f : 1;
        }
    }
    return width;
}

std::string toNormalizeStr(std::string_view text) {
    std::string result;
    for (Utf8Stepper stepper(text); stepper.next();) {
        utf8Append(result, normalized(stepper.character()));
    }
    return result;
}

bool isDigits(std::string_view text) {
    return !text.empty() &&
           std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
}

int stringToInteger(const std::string& text) {
    using Limits = std::numeric_limits<int>;
    // Reading a double first accepts "12.9" as 12 and "1e3" as 1000, and lets values beyond int be
    // clamped before the cast, which would be undefined for them. strtod also reads "nan", which
    // clamp() would let through.
    const double value = stringToDouble(text);
    return std::isnan(value)
               ? 0
               : static_cast<int>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

int64_t stringToBigint(const std::string& text) {
    // Reads whole digits only, so "1e3" gives 1 here; values out of range stop at the limits of
    // the type.
    return std::strtoll(text.c_str(), nullptr, 10);
}

double stringToDouble(const std::string& text) {
    return std::strtod(text.c_str(), nullptr);
}

std::string integerToZenkakuString(int64_t value) {
    constexpr char32_t kFullWidthZero = 0xFF10;
    std::string result;
    for (const char c : std::to_string(value)) {
        // The minus sign stays a plain one.
        if (c == '-') {
            result += c;
        } else {
            utf8Append(result, kFullWidthZero + static_cast<char32_t>(c - '0'));
        }
    }
    return result;
}

std::string stripFilenameFromURL(std::string_view url) {
    const size_t slash = url.rfind('/');
    return slash == std::string_view::npos ? std::string() : std::string(url.substr(slash + 1));
}

std::string convertFilenameOgg2Awb(std::string name) {
    constexpr std::string_view kOgg = ".ogg";
    // A name that is nothing but ".ogg" stays unchanged.
    if (name.size() > kOgg.size() && name.ends_with(kOgg)) {
        name.replace(name.size() - kOgg.size(), kOgg.size(), ".awb");
    }
    return name;
}

}  // namespace UtilityForKorvel
