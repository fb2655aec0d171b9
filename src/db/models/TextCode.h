#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

// The code that a table gives as a text: its place among the names, which stand in the order of the
// codes from the first one on.
template <class Code, size_t count>
Code codeOf(std::string_view text, const char* const (&names)[count], Code first, Code unknown) {
    const auto* const found =
        std::ranges::find(names, text, [](const char* name) { return std::string_view(name); });
    return found == std::end(names) ? unknown
                                    : static_cast<Code>(first + std::distance(names, found));
}
