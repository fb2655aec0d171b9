#pragma once

#include <string>
#include <string_view>

// A text for use in an address: all but ASCII letters, digits and ~!*()' becomes "%" and two
// lower-case digits.
std::string urlEncode(std::string_view text);
