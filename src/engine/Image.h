#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Object.h"

namespace engine {

// A decoded picture: rows from the top, four bytes RGBA for each pixel.
class Image : public Object {
public:
    // Larger ones are refused, whatever their file says.
    static constexpr int kMaxSide = 8192;

    static Image* createFromFile(const std::string& name);
    // The format is a file name's extension, as in "png".
    static Image* createFromMemory(std::string_view data, std::string_view format);
    static Image* createFromPixels(int width, int height, std::vector<uint8_t> rgba);

    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    bool hasAlpha() const { return m_hasAlpha; }
    const std::vector<uint8_t>& getPixels() const { return m_pixels; }

    // The path is a full one.
    bool saveToPng(const std::string& path) const;

    // Decoders fill in a picture from a file's bytes and answer false for bad data. They may run on
    // any thread. PNG, JPEG and TIFF are there from the start.
    struct Decoded {
        int width = 0;
        int height = 0;
        bool hasAlpha = true;
        std::vector<uint8_t> rgba;
    };
    using Decoder = std::function<bool(std::string_view data, Decoded& picture)>;
    static void registerDecoder(std::string_view format, Decoder decoder);

private:
    bool take(Decoded&& picture);

    int m_width = 0;
    int m_height = 0;
    bool m_hasAlpha = true;
    std::vector<uint8_t> m_pixels;
};

}  // namespace engine
