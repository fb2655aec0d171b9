/*
 * Turns numbers into the strings that screens show, with separators, caps and units. Wording and
 * formats come from the text tables. Decimals are cut by one helper, which both the rounding and
 * the counting of decimals go through, so the two agree on where a number ends.
 */
#include "ui/util/NumberText.h"

#include <algorithm>
#include <cmath>

#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "text/common.h"
#include "text/misc_menu.h"

namespace UtilityForKorvel {

namespace {

// Makes up for values like 1.15 that lie a hair below what they are written as.
constexpr double kTolerance = 1e-6;

// The unit is a power of ten. In binary 1.15 * 100 is a hair below 115, which floor alone would
// turn into 1.14.
double floorTo(double value, double unit) {
    return std::floor(value * unit + kTolerance) / unit;
}

}  // namespace

std::string delimit(const std::string& digits) {
    const bool isFrench = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_FRENCH;
    return delimit(digits, isFrench ? ' ' : ',');
}

std::string delimit(const std::string& digits, char separator) {
    std::string result;
    for (size_t i = 0; i < digits.size(); ++i) {
        // Counts what is left from the right: in "12000" three digits remain at index 2, so the
        // separator goes there.
        if (i > 0 && (digits.size() - i) % 3 == 0) {
            result += separator;
        }
        result += digits[i];
    }
    return result;
}

std::string bigintToString10Digits(int64_t value) {
    return value > 999'999'999 ? "999999999+" : std::to_string(value);
}

std::string yenText(int yen) {
    using namespace rzresource::misc_menu;
    return yen < 1000 ? formatText(PRICE.get(), yen)
                      : formatText(PRICE_WITH_COMMA.get(), yen / 1000, yen % 1000);
}

std::string doubleToString(double value) {
    char text[32];
    std::snprintf(text, sizeof(text), "%g", value);
    return text;
}

std::string convertFileSizeStringWithUnit(int64_t bytes) {
    constexpr double kMost = 9999.9;
    const double kilobytes = static_cast<double>(bytes) / 1024;
    // The change to MB comes at 1000 KB, not 1024: 1,024,000 bytes go in as about 0.98 MB.
    const bool isSmall = kilobytes < 1000;
    const char* unit =
        isSmall ? rzresource::common::FILE_SIZE_KB.get() : rzresource::common::FILE_SIZE_MB.get();
    return formatText(rzresource::common::FILE_SIZE_FORMAT.get(),
                      isSmall ? kilobytes : std::min(kilobytes / 1024, kMost),
                      std::string(" ") + unit);
}

std::string& strReplaceUnitsForNumbers(std::string& text) {
    strReplace(text, "億", ".");
    strReplace(text, "万", "/");
    return text;
}

int getDecimalCount(double value) {
    // Compares what is lost at one decimal with what is lost at two. For 1.25 that is 0.05 against
    // 0, so two; for 1.5 nothing is lost either way, so one.
    return value - floorTo(value, 10) > value - floorTo(value, 100) + kTolerance ? 2 : 1;
}

double floorWithDecimalCountLf(double value, int decimals) {
    return floorTo(value, std::pow(10, decimals));
}

std::string checkContentNone(const std::string& text) {
    return text.empty() ? rzresource::common::CONTENT_NONE : text;
}

}  // namespace UtilityForKorvel
