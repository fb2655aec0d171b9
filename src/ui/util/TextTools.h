#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace UtilityForKorvel {

// The parts between the delimiters, empty ones too.
std::vector<std::string> SplitString(std::string_view text, std::string_view delimiter);

}  // namespace UtilityForKorvel
