#pragma once

#include <span>
#include <string_view>

namespace TabooWords {

// What players may not post. A short list to start with: the operator adds to it.
std::span<const std::string_view> all();

}  // namespace TabooWords
