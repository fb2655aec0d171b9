#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// What is asked of a text before it is posted; Utf8.h counts and cuts it.
namespace ChatText {

// One form for each character that can be typed half or full width: letters, digits and signs as
// ASCII, katakana in full width.
std::string normalizeZenHan(std::string_view text);

size_t countMatches(std::string_view text, std::string_view searched);
// Words end at spaces and line feeds.
size_t getLongestWordCharacterCount(std::string_view text);

}  // namespace ChatText
