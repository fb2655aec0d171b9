#pragma once

#include <span>

// Characters that follow one another, both ends included.
struct CharacterRange {
    char32_t first;
    char32_t last;
};

// Tables made at build time, in ascending order.
extern const std::span<const CharacterRange> kJisRoman;
extern const std::span<const CharacterRange> kJisKatakana;
// The signs and the frequent characters.
extern const std::span<const CharacterRange> kJisLevel1;
extern const std::span<const CharacterRange> kJisLevel2;
extern const std::span<const CharacterRange> kEmoji;
