#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct TextStyle {
    std::string face;
    float pixelSize = 0;
    // 0 leaves the side free.
    float maxWidth = 0;
    float maxHeight = 0;
    // 0 at the left or top, 1 in the middle, 2 at the right or bottom.
    int alignment = 0;
    int verticalAlignment = 0;
};

struct TextMeasure {
    float width = 0;
    float height = 0;
    uint32_t lines = 0;
};

// The one rasteriser of texts. What is measured here is as large as what a label draws.
class Font {
public:
    // Makes a font file known under a face name; the first one of a name stays. False when the file
    // is no font.
    static bool registerFace(const std::string& face, const std::string& path);

    // Pixels. Lines break at spaces and between the characters of scripts that have none.
    static TextMeasure measure(std::string_view text, const TextStyle& style);

    // The text's coverage, one byte for each pixel, rows from the top.
    struct Bitmap {
        int width = 0;
        int height = 0;
        std::vector<uint8_t> coverage;
    };
    static Bitmap render(std::string_view text, const TextStyle& style);

    static void purge();
};

}  // namespace engine
