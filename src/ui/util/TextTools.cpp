/*
 * Cuts a text at each delimiter and copies the parts.
 */
#include "ui/util/TextTools.h"

namespace UtilityForKorvel {

std::vector<std::string> SplitString(std::string_view text, std::string_view delimiter) {
    std::vector<std::string> parts;
    size_t start = 0;
    for (size_t end; (end = text.find(delimiter, start)) != std::string_view::npos;
         start = end + delimiter.size()) {
        parts.emplace_back(text.substr(start, end - start));
    }
    // Added even when empty, so "a,b," split at "," gives three parts.
    parts.emplace_back(text.substr(start));
    return parts;
}

}  // namespace UtilityForKorvel
