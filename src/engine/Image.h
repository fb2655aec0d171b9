#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Object.h"

namespace engine {

// A decoded picture: rows from the top, four bytes RGBA for each pixel.
class Image : public Object {
public:
    // Larger ones are refused, whatever their file says.
    static constexpr int kMaxSide = 4096;

    static Image* createFromFile(const std::string& name);
    // The format is a file name's extension, as in "png".
    static Image* createFromMemory(std::string_view data, std::string_view format);
    static Image* createFromPixels(int width, int height, std::vector<uint8_t> rgba);
    // What OpenGL has drawn: colours multiplied by their alpha, rows from the bottom unless they
    // are flipped.
    static Image* createFromDrawing(int width, int height, std::vector<uint8_t> rgba,
                                    bool isFlipped);

    struct Decoded {
        int width = 0;
        int height = 0;
        bool hasAlpha = true;
        std::vector<uint8_t> rgba;
    };

    bool initWithFile(const std::string& name);
    bool init(std::string_view data, std::string_view format);
    bool init(Decoded picture);

    int getWidth() const { return m_picture.width; }
    int getHeight() const { return m_picture.height; }
    bool hasAlpha() const { return m_picture.hasAlpha; }
    const std::vector<uint8_t>& getPixels() const { return m_picture.rgba; }
    // For one that only becomes a texture, which needs no copy then.
    void multiplyByAlpha();
    bool isMultiplied() const { return m_isMultiplied || !hasAlpha(); }

    // The path is a full one.
    bool saveToPng(const std::string& path) const;

private:
    Decoded m_picture;
    bool m_isMultiplied = false;
};

}  // namespace engine
