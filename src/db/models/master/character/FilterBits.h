#pragma once

#include <cstdint>

// Attributes and types as lists filter them: a bit each, 16 for every form of a character.
namespace FilterBits {

constexpr int ALL_ATTRIBUTES = 0xC03F;
constexpr int ALL_TYPES = 0xE0FF;

constexpr int64_t lane(int64_t word, int form) {
    return word >> 16 * form & 0xFFFF;
}

}  // namespace FilterBits
