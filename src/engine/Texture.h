#pragma once

#include <cstdint>
#include <functional>

#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

class Image;

enum class PixelFormat { Rgba8888 = 0, Alpha8 = 3, Rgba4444 = 6 };

// A picture in the graphics processor's memory, its colours multiplied by their alpha. It makes
// itself anew after the GL surface was lost.
class Texture : public Object {
public:
    // The format in which pictures are uploaded from now on.
    static PixelFormat getDefaultFormat();
    static void setDefaultFormat(PixelFormat format);

    // Uploads the pixels, now and each time they were lost; false when there are none.
    using Source = std::function<bool(Texture& texture)>;
    static Texture* create(const Source& source);
    // Keeps the picture for the case of a loss.
    static Texture* create(const Image* image);
    // A transparent one to draw into.
    static Texture* createEmpty(int pixelWidth, int pixelHeight);

    Texture();
    ~Texture() override;
    bool init(const Source& source);

    // False when its picture was lost and could not be made anew.
    bool isGood() const { return m_name != 0; }
    uint32_t getName() const { return m_name; }
    int getPixelWidth() const { return m_pixelWidth; }
    int getPixelHeight() const { return m_pixelHeight; }
    // In points.
    Size getContentSize() const;
    PixelFormat getFormat() const { return m_format; }
    size_t getByteCount() const;
    bool isPremultiplied() const { return true; }

    // These replace the pixels; the size may change with them.
    bool upload(const Image& image);
    // One byte of coverage for each pixel; it is drawn in the node's colour.
    bool uploadCoverage(int width, int height, const uint8_t* coverage);

    static int getMaxSide();
    static void restoreAll();

private:
    bool uploadPixels(int width, int height, PixelFormat format, const void* pixels);

    uint32_t m_name = 0;
    int m_pixelWidth = 0;
    int m_pixelHeight = 0;
    PixelFormat m_format = PixelFormat::Rgba8888;
    Source m_source;
};

}  // namespace engine
