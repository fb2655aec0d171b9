#pragma once

#include <string>
#include <string_view>

// The Base64 of request bodies and their replies: ".", "," and "_" stand for "+", "/" and "=".
std::string LT_rb64_encode(std::string_view bytes);
// Empty for a text that is none.
std::string LT_rb64_decode(std::string_view text);
