/*
 * Turns pixels into OpenGL textures and makes them again after the GL surface was lost. A texture
 * keeps the source function that uploads its pixels: init runs it once, and restoreAll runs it
 * again for the textures in a shared set, which constructor and destructor keep up to date. The
 * uploads end in uploadPixels, which checks the size and talks to OpenGL.
 */
#include "engine/Texture.h"

#include <GLES2/gl2.h>

#include <unordered_set>
#include <vector>

#include "engine/Director.h"
#include "engine/Image.h"
#include "engine/ImageDecoders.h"
#include "engine/gl/Renderer.h"
#include "framework/core/Log.h"

namespace engine {
namespace {

PixelFormat defaultFormat = PixelFormat::Rgba8888;

std::unordered_set<Texture*>& textures() {
    // Never destroyed, so a texture that ends at program exit can still take itself out.
    static auto& all = *new std::unordered_set<Texture*>();
    return all;
}

// Keeps the upper four bits of each channel, red highest, as GL_UNSIGNED_SHORT_4_4_4_4 wants them:
// 255, 128, 0, 255 becomes 0xF80F.
std::vector<uint16_t> packed4444(const std::vector<uint8_t>& rgba) {
    std::vector<uint16_t> packed(rgba.size() / 4);
    for (size_t i = 0; i < packed.size(); ++i) {
        const uint8_t* pixel = &rgba[i * 4];
        packed[i] = static_cast<uint16_t>((pixel[0] >> 4) << 12 | (pixel[1] >> 4) << 8 |
                                          (pixel[2] >> 4) << 4 | pixel[3] >> 4);
    }
    return packed;
}

size_t bytesPerPixel(PixelFormat format) {
    return format == PixelFormat::Rgba8888 ? 4 : format == PixelFormat::Rgba4444 ? 2 : 1;
}

}  // namespace

PixelFormat Texture::getDefaultFormat() {
    return defaultFormat;
}

void Texture::setDefaultFormat(PixelFormat format) {
    defaultFormat = format;
}

Texture* Texture::create(const Source& source) {
    return make<Texture>(source);
}

Texture* Texture::create(const Image* image) {
    const Ref<const Image> kept = image;
    return image ? create([kept](Texture& texture) { return texture.upload(*kept.get()); })
                 : nullptr;
}

Texture* Texture::createEmpty(int pixelWidth, int pixelHeight) {
    return create([=](Texture& texture) {
        // Zeros are transparent. After a loss the texture comes back empty, without what was drawn
        // into it.
        const std::vector<uint8_t> pixels(size_t(pixelWidth) * pixelHeight * 4);
        return texture.uploadPixels(pixelWidth, pixelHeight, PixelFormat::Rgba8888, pixels.data());
    });
}

Texture::Texture() {
    textures().insert(this);
}

Texture::~Texture() {
    textures().erase(this);
    Renderer::instance().finishTexture(this);
    if (m_name) {
        // OpenGL may hand out a deleted name again, so the renderer must not go on taking it for
        // this texture.
        Renderer::instance().forgetTexture(m_name);
        glDeleteTextures(1, &m_name);
    }
}

bool Texture::init(const Source& source) {
    m_source = source;
    return m_source(*this);
}

Size Texture::getContentSize() const {
    const Size pixels{static_cast<float>(m_pixelWidth), static_cast<float>(m_pixelHeight)};
    return pixels / Director::instance().getContentScaleFactor();
}

size_t Texture::getByteCount() const {
    return size_t(m_pixelWidth) * m_pixelHeight * bytesPerPixel(m_format);
}

bool Texture::upload(const Image& image) {
    // A copy of a large picture takes as long as reading it.
    std::vector<uint8_t> copy;
    if (!image.isMultiplied()) {
        copy = image.getPixels();
        multiplyByAlpha(copy);
    }
    const std::vector<uint8_t>& pixels = image.isMultiplied() ? image.getPixels() : copy;
    // With another default, Alpha8 included, the picture is uploaded as Rgba8888.
    if (defaultFormat == PixelFormat::Rgba4444) {
        return uploadPixels(image.getWidth(), image.getHeight(), defaultFormat,
                            packed4444(pixels).data());
    }
    return uploadPixels(image.getWidth(), image.getHeight(), PixelFormat::Rgba8888, pixels.data());
}

bool Texture::uploadCoverage(int width, int height, const uint8_t* coverage) {
    return uploadPixels(width, height, PixelFormat::Alpha8, coverage);
}

int Texture::getMaxSide() {
    // Stays 0 when OpenGL gives no answer, as without a context.
    GLint side = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
    return side > 0 ? side : Image::kMaxSide;
}

bool Texture::uploadPixels(int width, int height, PixelFormat format, const void* pixels) {
    // Checked before anything changes, so a refused size leaves the old picture in place.
    if (width <= 0 || height <= 0 || std::max(width, height) > getMaxSide()) {
        logMessage(LogLevel::Error, "Texture", "no texture can be %d x %d pixels large", width,
                   height);
        return false;
    }
    Renderer::instance().finishTexture(this);
    if (!m_name) {
        glGenTextures(1, &m_name);
    }
    Renderer::instance().bindTexture(0, m_name);
    // Rows follow each other without gaps. With OpenGL's default of 4, an Alpha8 picture 5 pixels
    // wide would be read as 8 bytes a row.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    // Core OpenGL ES 2 samples textures whose sides are no powers of two only with clamping and
    // without mipmaps.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    const GLenum layout = format == PixelFormat::Alpha8 ? GL_ALPHA : GL_RGBA;
    const GLenum type =
        format == PixelFormat::Rgba4444 ? GL_UNSIGNED_SHORT_4_4_4_4 : GL_UNSIGNED_BYTE;
    glTexImage2D(GL_TEXTURE_2D, 0, layout, width, height, 0, layout, type, pixels);
    m_pixelWidth = width;
    m_pixelHeight = height;
    m_format = format;
    return true;
}

void Texture::restoreAll() {
    const PixelFormat format = defaultFormat;
    // A copy, since a source may create textures, which would change the set during the loop.
    const std::unordered_set<Texture*> lost = textures();
    // Names go first: OpenGL may give them to new textures, which nobody must delete.
    for (Texture* texture : lost) {
        texture->m_name = 0;
    }
    for (Texture* texture : lost) {
        // upload goes by the default format, so each texture gets back the one it had; the
        // caller's default returns at the end.
        defaultFormat = texture->m_format;
        if (!texture->m_source(*texture)) {
            logMessage(LogLevel::Warning, "Texture", "a lost texture can't be made anew");
        }
    }
    defaultFormat = format;
}

}  // namespace engine
