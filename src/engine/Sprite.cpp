/*
 * Draws a picture or a coloured rectangle as one quad that is built late. The setters store a
 * value and mark the quad stale when it differs; refreshQuad then rebuilds positions, colour and
 * texture coordinates in one go, before the quad is handed out, tested against the window or
 * drawn. A sprite in a batch takes texture and blending from the batch instead of from its own
 * fields.
 */
#include "engine/Sprite.h"

#include "engine/BatchNode.h"
#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"

namespace engine {

Sprite* Sprite::create() {
    return make<Sprite>();
}

Sprite* Sprite::create(const std::string& fileName) {
    return makeBy<Sprite>(&Sprite::initWithFile, fileName);
}

Sprite* Sprite::create(const std::string& fileName, const Rect& textureRect) {
    Texture* texture = TextureCache::instance().add(fileName);
    return texture ? createWithTexture(texture, textureRect) : nullptr;
}

Sprite* Sprite::createWithTexture(Texture* texture) {
    return makeBy<Sprite>([&](Sprite* sprite) { return sprite->initWithTexture(texture); });
}

Sprite* Sprite::createWithTexture(Texture* texture, const Rect& textureRect) {
    return makeBy<Sprite>(
        [&](Sprite* sprite) { return sprite->initWithTexture(texture, textureRect); });
}

Sprite::Sprite() {
    Node::setAnchorPoint({0.5f, 0.5f});
}

Sprite::~Sprite() = default;

bool Sprite::init() {
    return true;
}

bool Sprite::initWithFile(const std::string& fileName) {
    Texture* texture = TextureCache::instance().add(fileName);
    return texture && initWithTexture(texture);
}

bool Sprite::initWithTexture(Texture* texture) {
    // The whole picture: its size in points, from the corner {0, 0}. The call is virtual, so a
    // subclass that overrides the other overload is served too.
    return texture && initWithTexture(texture, Rect({}, texture->getContentSize()));
}

bool Sprite::initWithTexture(Texture* texture, const Rect& textureRect) {
    if (!texture || !Sprite::init()) {
        return false;
    }
    setTexture(texture);
    setTextureRect(textureRect);
    return true;
}

void Sprite::setTexture(Texture* texture) {
    if (m_texture != texture) {
        m_texture = texture;
        // Texture coordinates are fractions of the texture's size, so another texture needs a new
        // quad even when the rectangle stays.
        m_isQuadDirty = true;
    }
}

void Sprite::setTextureRect(const Rect& rect) {
    if (m_textureRect != rect) {
        m_textureRect = rect;
        m_isQuadDirty = true;
    }
    // Runs for an unchanged rectangle too, which brings back a content size that was set to
    // something else.
    setContentSize(rect.size());
}

void Sprite::setFlipX(bool isFlipped) {
    // Compared before the new value is stored; |= keeps a mark that an earlier setter left.
    m_isQuadDirty |= m_isFlipX != isFlipped;
    m_isFlipX = isFlipped;
}

void Sprite::setFlipY(bool isFlipped) {
    m_isQuadDirty |= m_isFlipY != isFlipped;
    m_isFlipY = isFlipped;
}

void Sprite::setColor(const Color3& color) {
    m_isQuadDirty |= m_color != color;
    m_color = color;
}

void Sprite::setOpacity(uint8_t opacity) {
    m_isQuadDirty |= m_opacity != opacity;
    m_opacity = opacity;
}

void Sprite::setProgram(Program* program) {
    m_program = program;
}

const Quad& Sprite::getQuad() {
    refreshQuad();
    return m_quad[0];
}

void Sprite::setQuad(const Quad& quad) {
    m_quad.edit()[0] = quad;
    // Otherwise refreshQuad could write over the given quad. It lasts until a setter brings a real
    // change.
    m_isQuadDirty = false;
}

void Sprite::refreshQuad() {
    if (!m_isQuadDirty) {
        return;
    }
    m_isQuadDirty = false;
    Quad& quad = m_quad.edit()[0];
    setPositions(quad, Rect({}, m_textureRect.size()));
    engine::setColor(quad, vertexColor(m_color, m_opacity, true));
    const Texture* texture = m_batch ? m_batch->getTexture() : m_texture.get();
    if (!texture) {
        return;
    }
    const Size size = texture->getContentSize();
    // Rectangle and size are both in points: with x 50 and width 100 in a texture 200 wide, left
    // is 0.25 and right 0.75. A flip swaps the two, which mirrors the picture while the positions
    // stay.
    float left = m_textureRect.minX() / size.width;
    float right = m_textureRect.maxX() / size.width;
    float top = m_textureRect.minY() / size.height;
    float bottom = m_textureRect.maxY() / size.height;
    if (m_isFlipX) {
        std::swap(left, right);
    }
    if (m_isFlipY) {
        std::swap(top, bottom);
    }
    setTexCoords(quad, left, top, right, bottom);
}

bool Sprite::isSeen() {
    refreshQuad();
    return Renderer::instance().isSeen(m_quad.place(getWorldMatrix(), getWorldRevision()));
}

void Sprite::draw() {
    const Texture* texture = m_batch ? m_batch->getTexture() : m_texture.get();
    // At opacity 0 a sprite with a program of its own is still drawn, as that program decides what
    // appears.
    if ((!texture && m_textureRect.size() == Size()) || (m_opacity == 0 && !m_program)) {
        return;
    }
    refreshQuad();
    ProgramCache& programs = ProgramCache::instance();
    Program* program = m_program ? m_program.get()
                       : texture ? programs.forTextures(texture->getFormat())
                                 : programs.forColors();
    Renderer::instance().draw(m_quad.place(getWorldMatrix(), getWorldRevision()),
                              {texture, program, m_batch ? m_batch->getBlending() : m_blending});
}

}  // namespace engine
