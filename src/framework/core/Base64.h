#pragma once

#include <string>
#include <string_view>

std::string encodeBase64(std::string_view bytes);
// Empty for a text that is none.
std::string decodeBase64(std::string_view text);

// The Base64 of request bodies and their replies: ".", "," and "_" stand for "+", "/" and "=".
std::string LT_rb64_encode(std::string_view bytes);
std::string LT_rb64_decode(std::string_view text);
