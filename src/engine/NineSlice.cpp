/*
 * Draws a picture as a grid of three by three quads whose outer rows and columns keep their size
 * while the middle stretches. Setters record the new values and mark the quads dirty; draw()
 * rebuilds them at most once before handing them to the renderer. The centre is measured inside
 * the source rectangle, not inside the whole texture.
 */
#include "engine/NineSlice.h"

#include <algorithm>
#include <array>

#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"

namespace engine {
namespace {

// The four lines that cut a side: the outer pieces keep their length as long as there is room.
std::array<float, 4> cut(float length, float first, float last) {
    const float fixed = first + last;
    const float factor = fixed > length && fixed > 0 ? length / fixed : 1;
    return {0, first * factor, length - last * factor, length};
}

}  // namespace

NineSlice* NineSlice::create(const std::string& fileName, const Rect& source, const Rect& center) {
    return make<NineSlice>(fileName, source, center);
}

NineSlice::NineSlice() {
    Node::setAnchorPoint({0.5f, 0.5f});
}

NineSlice::~NineSlice() = default;

bool NineSlice::init(const std::string& fileName, const Rect& source, const Rect& center) {
    m_texture = TextureCache::instance().add(fileName);
    // Without a texture the original size stays zero and init still succeeds; draw() then returns
    // early.
    if (m_texture) {
        m_source = source == Rect() ? Rect({}, m_texture->getContentSize()) : source;
        m_originalSize = m_source.size();
    }
    // Must follow the original size, from which the default centre is worked out: 90 by 60 gives a
    // centre at (30, 20) of 30 by 20.
    setCenter(center);
    setContentSize(m_originalSize);
    return true;
}

void NineSlice::setCenter(const Rect& center) {
    const auto [width, height] = m_originalSize;
    m_center = center == Rect() ? Rect(width / 3, height / 3, width / 3, height / 3) : center;
    m_isDirty = true;
}

void NineSlice::setContentSize(const Size& size) {
    Node::setContentSize(size);
    m_isDirty = true;
}

void NineSlice::setColor(const Color3& color) {
    // The |= keeps an earlier mark when the colour is unchanged.
    m_isDirty |= m_color != color;
    m_color = color;
}

void NineSlice::setOpacity(uint8_t opacity) {
    m_isDirty |= m_opacity != opacity;
    m_opacity = opacity;
}

void NineSlice::refreshQuads() {
    m_isDirty = false;
    const Size& size = getContentSize();
    // A centre that reaches past the picture would make the last piece negative, so it ends at
    // zero.
    const float right = std::max(m_originalSize.width - m_center.maxX(), 0.0f);
    const float bottom = std::max(m_originalSize.height - m_center.maxY(), 0.0f);
    // xs and ys are lines in the stretched node, us and vs the matching ones in the unstretched
    // source. At height 100 with borders of 10, ys is 0, 10, 90, 100, so the top row stands from
    // 90 to 100 above the node's lower edge.
    const auto xs = cut(size.width, m_center.minX(), right);
    const auto ys = cut(size.height, m_center.minY(), bottom);
    const std::array us{0.0f, m_center.minX(), m_center.maxX(), m_originalSize.width};
    const std::array vs{0.0f, m_center.minY(), m_center.maxY(), m_originalSize.height};
    const Size whole = m_texture->getContentSize();

    const std::span<Quad> quads = m_quads.edit();
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            Quad& quad = quads[row * 3 + column];
            // Rows count from the top, places from the bottom.
            setPositions(quad, {xs[column], size.height - ys[row + 1], xs[column + 1] - xs[column],
                                ys[row + 1] - ys[row]});
            // Texture coordinates are fractions of the whole texture: a source at x 50, a line at
            // 10 and a width of 200 give 0.3.
            setTexCoords(quad, (m_source.x + us[column]) / whole.width,
                         (m_source.y + vs[row]) / whole.height,
                         (m_source.x + us[column + 1]) / whole.width,
                         (m_source.y + vs[row + 1]) / whole.height);
            engine::setColor(quad, vertexColor(m_color, m_opacity, true));
        }
    }
}

void NineSlice::draw() {
    // refreshQuads() reads the texture, so this check has to come first. At opacity 0 the dirty
    // mark stays set, and the quads are rebuilt when the node shows again.
    if (!m_texture || m_opacity == 0) {
        return;
    }
    if (m_isDirty) {
        refreshQuads();
    }
    // Moving the node doesn't mark the quads dirty; the world matrix and its revision are passed
    // along for that.
    Renderer::instance().draw(
        m_quads.place(getWorldMatrix(), getWorldRevision()),
        {m_texture, ProgramCache::instance().forTextures(m_texture->getFormat()),
         Blending::kPremultiplied});
}

}  // namespace engine
