/*
 * Accepts a name as a single path component; bytes are compared unsigned, so UTF-8 text passes.
 */
#include "framework/core/FileName.h"

#include <algorithm>

bool isSafeFileName(std::string_view name) {
    if (name.empty() || name == "." || name == "..") {
        return false;
    }
    return std::none_of(name.begin(), name.end(), [](unsigned char c) {
        return c == '/' || c == '\\' || c < 0x20 || c == 0x7F;
    });
}
