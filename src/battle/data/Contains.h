#pragma once

#include <algorithm>
#include <type_traits>

namespace Quest {

// Whether a list has the entry. Lists from the server hold numbers where the code has enums.
template <class List, class Entry>
bool contains(const List& list, const Entry& entry) {
    using Listed = std::ranges::range_value_t<List>;
    if constexpr (std::is_enum_v<Entry> && !std::is_enum_v<Listed>) {
        return std::ranges::find(list, static_cast<Listed>(entry)) != std::ranges::end(list);
    } else {
        return std::ranges::find(list, entry) != std::ranges::end(list);
    }
}

}  // namespace Quest
