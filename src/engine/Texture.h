#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/Geometry.h"
#include "engine/Object.h"

namespace engine {

class Image;

enum class PixelFormat { Rgba8888 = 0, Alpha8 = 3, Rgba4444 = 6 };

// A picture in the graphics processor's memory. It can make itself anew after the GL surface was
// lost.
class Texture : public Object {
public:
    // The format that textures of pictures are made in from now on.
    static PixelFormat getDefaultFormat();
    static void setDefaultFormat(PixelFormat format);

    static Texture* create(const Image* image);
    // An empty one to draw into.
    static Texture* createEmpty(int pixelWidth, int pixelHeight);

    // Fills in the pixels when the texture is made, and each time it has to be made anew.
    using Source = std::function<Ref<Image>()>;
    static Texture* create(const Source& source);

    Texture();
    ~Texture() override;

    uint32_t getName() const { return m_name; }
    int getPixelWidth() const { return m_pixelWidth; }
    int getPixelHeight() const { return m_pixelHeight; }
    // In points.
    Size getContentSize() const;
    PixelFormat getFormat() const { return m_format; }
    size_t getByteCount() const;
    bool isPremultiplied() const { return m_isPremultiplied; }

    // Replaces the pixels; the size may change with them.
    bool upload(const Image* image);
    // Where lost pixels come from.
    void setSource(Source source) { m_source = std::move(source); }
    static void restoreAll();

private:
    bool uploadPixels(const Image* image);

    uint32_t m_name = 0;
    int m_pixelWidth = 0;
    int m_pixelHeight = 0;
    PixelFormat m_format = PixelFormat::Rgba8888;
    bool m_isPremultiplied = true;
    Source m_source;
};

}  // namespace engine
