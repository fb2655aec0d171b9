/*
 * Shifts the seconds by nine hours and formats them as UTC: 0 gives "1970/01/01 09:00:00".
 */
#include "sample/server/Dates.h"

#include <ctime>

std::string sample::dateText(int64_t seconds) {
    const std::time_t inJapan = seconds + 9 * kHour;
    std::tm parts{};
    ::gmtime_r(&inJapan, &parts);
    char text[32];
    std::strftime(text, sizeof text, "%Y/%m/%d %H:%M:%S", &parts);
    return text;
}
