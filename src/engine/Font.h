#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class TextAlignment { Left, Center, Right };
enum class VerticalTextAlignment { Top, Center, Bottom };

// All lengths are pixels.
struct TextStyle {
    // A name that the font loader knows or the path of a font file; anything else gets the built-in
    // font, as do characters that the font lacks.
    std::string face;
    float size = 0;
    // Of the picture; 0 lets it follow the text. A text breaks to keep to the width.
    float width = 0;
    float height = 0;
    TextAlignment alignment = TextAlignment::Left;
    VerticalTextAlignment verticalAlignment = VerticalTextAlignment::Top;

    friend auto operator<=>(const TextStyle&, const TextStyle&) = default;
};

// How much a piece of the text covers of each pixel; rows from the top.
struct TextPicture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> coverage;
};

// The text by itself, without the room that the style leaves around it.
struct TextMeasure {
    int width = 0;
    int height = 0;
    int lines = 0;
};

// The one rasteriser of texts: what is measured here is as large as what labels draw. Lines break
// at "\n", at spaces, and between the characters of scripts that have no spaces.
TextMeasure measureText(std::string_view text, const TextStyle& style);
TextPicture drawText(std::string_view text, const TextStyle& style);

// Drops fonts and glyphs; they come back when they are needed.
void purgeFonts();

}  // namespace engine
