/*
 * Reads an effect's coefficient, value and shares by type of map once, on top of its Criteria, so
 * that later questions need no parsing.
 */
#include "battle/data/EffectNumbers.h"

#include <algorithm>
#include <charconv>

namespace Quest {

EffectNumbers::EffectNumbers(const Arguments& arguments)
    : Criteria(arguments),
      characterIds(arguments.integers("only_character_ids")),
      isForSome(arguments.has("trademarks") || arguments.has("character_types")) {
    if (arguments.has("coefficient")) {
        coefficient = arguments.number("coefficient");
    }
    if (arguments.has("value")) {
        value = arguments.integer("value");
    }
    // A key counts as a type of map only when all of it is a number: "12" does, "12a" and "min"
    // don't.
    for (const auto& [key, text] : arguments.texts()) {
        const char* const end = key.data() + key.size();
        int mapType = 0;
        const auto [rest, error] = std::from_chars(key.data(), end, mapType);
        if (rest == end && error == std::errc()) {
            mapShares.emplace_back(mapType, arguments.number(key.c_str()));
        }
    }
}

// Keys such as "1" and "01" give the same type; the first one listed wins.
const double* EffectNumbers::shareOf(int mapType) const {
    const auto found = std::ranges::find(mapShares, mapType, &std::pair<int, double>::first);
    return found == mapShares.end() ? nullptr : &found->second;
}

}  // namespace Quest
