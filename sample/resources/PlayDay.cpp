/*
 * Turns cells such as "+3d" into moments counted from the start of the game day, which is worked
 * out at the first call and then kept, so that all rows share one day.
 */
#include "sample/resources/PlayDay.h"

#include <charconv>
#include <optional>

#include "framework/core/Clock.h"
#include "framework/core/PackedDate.h"
#include "framework/core/UtilityForDateTime.h"

namespace {

constexpr int64_t kHour = 3600;

std::optional<int64_t> secondsOf(std::string_view cell) {
    if (cell.size() < 3 || (cell[0] != '+' && cell[0] != '-')) {
        return std::nullopt;
    }
    int64_t count = 0;
    const char* const last = cell.data() + cell.size() - 1;
    const int64_t unit = *last == 'd' ? 24 * kHour : *last == 'h' ? kHour : 0;
    // The digits must reach right up to the unit: "+20h" gives 72000, "+2xh" nothing.
    if (unit == 0 || std::from_chars(cell.data() + 1, last, count).ptr != last) {
        return std::nullopt;
    }
    return cell[0] == '-' ? -count * unit : count * unit;
}

}  // namespace

int64_t PlayDay::start() {
    static const int64_t day = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    return day;
}

bool PlayDay::isRelative(std::string_view cell) {
    return secondsOf(cell).has_value();
}

int64_t PlayDay::valueOf(std::string_view cell, std::string_view column) {
    // A cell that isn't relative counts as the day's start.
    const int64_t moment = start() + secondsOf(cell).value_or(0);
    return column.ends_with("Date") ? packedDate(moment) : moment;
}
