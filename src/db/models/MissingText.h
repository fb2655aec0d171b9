#pragma once

#include <string>

// A text that a row lacks reads as "NULL", which no player should see.
inline std::string textOrNothing(const std::string& text) {
    return text == "NULL" ? std::string() : text;
}
