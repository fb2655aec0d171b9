#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

// What an artist attached to a part for one frame; each kind of value may be missing.
struct SSUserData {
    enum Kind : uint16_t { INTEGER = 1, RECTANGLE = 2, POINT = 4, TEXT = 8 };

    int frame = 0;
    std::string part;
    std::optional<int32_t> integer;
    std::optional<std::array<int32_t, 4>> rectangle;
    std::optional<std::array<int32_t, 2>> point;
    std::optional<std::string> text;
};
