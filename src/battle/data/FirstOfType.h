#pragma once

#include <algorithm>

namespace Quest {

// The first of a skill's effects or conditions that is of a type, by the types that its owner
// knows. Null when there is none.
template <class List, class Type>
const auto* firstOfType(const List& list, Type type) {
    using Listed = std::ranges::range_value_t<List>;
    const auto found = std::ranges::find(list, static_cast<int>(type), &Listed::type);
    return found == std::ranges::end(list) ? nullptr : &*found;
}

}  // namespace Quest
