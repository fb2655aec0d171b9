/*
 * Draws part of a sprite by cutting its quad into new ones. The setters only note a change in
 * m_isDirty; draw() also compares the sprite's quad with the copy in m_source and, if anything
 * changed, lets refreshBar() or refreshRadial() fill m_quads from that copy. Places are fractions
 * of the quad, (0, 0) being the bottom left, which vertexAt() turns into positions and texture
 * coordinates. Colour and opacity are kept by the sprite alone.
 */
#include "engine/ProgressTimer.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

#include "engine/Sprite.h"
#include "engine/Texture.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"

namespace engine {
namespace {

float mix(float a, float b, float t) {
    return a + (b - a) * t;
}

// The sprite's vertex at a place given by fractions.
Vertex vertexAt(const Quad& quad, Point place) {
    // What is not mixed below comes from the bottom left corner.
    Vertex vertex = quad.bottomLeft;
    vertex.x = mix(quad.bottomLeft.x, quad.topRight.x, place.x);
    vertex.y = mix(quad.bottomLeft.y, quad.topRight.y, place.y);
    vertex.u = mix(quad.bottomLeft.u, quad.topRight.u, place.x);
    vertex.v = mix(quad.bottomLeft.v, quad.topRight.v, place.y);
    return vertex;
}

// Where a ray from the middle meets the edge; the angle counts clockwise from the top.
Point edgeAt(float angle) {
    const float x = std::sin(angle);
    const float y = std::cos(angle);
    // Stretches the direction until its longer part is half a side. At 45 degrees both parts are
    // about 0.707, so reach is about 0.707 and the point is the corner (1, 1).
    const float reach = 0.5f / std::max(std::abs(x), std::abs(y));
    return {0.5f + x * reach, 0.5f + y * reach};
}

}  // namespace

ProgressTimer* ProgressTimer::create(Sprite* sprite) {
    return make<ProgressTimer>(sprite);
}

ProgressTimer::ProgressTimer() {
    Node::setAnchorPoint({0.5f, 0.5f});
}

ProgressTimer::~ProgressTimer() = default;

bool ProgressTimer::init(Sprite* sprite) {
    setSprite(sprite);
    // Without a sprite this is false, so make() hands out null.
    return sprite;
}

Sprite* ProgressTimer::getSprite() const {
    return m_sprite;
}

void ProgressTimer::setSprite(Sprite* sprite) {
    m_sprite = sprite;
    m_isDirty = true;
    if (sprite) {
        setContentSize(sprite->getContentSize());
    }
}

void ProgressTimer::setType(Type type) {
    m_type = type;
    m_isDirty = true;
}

void ProgressTimer::setPercentage(float percentage) {
    // Also keeps out what is no number.
    const float kept = percentage > 0 ? std::min(percentage, 100.0f) : 0;
    // Adds to the flag instead of setting it, or an earlier change that draw() has not yet seen
    // would be lost.
    m_isDirty |= m_percentage != kept;
    m_percentage = kept;
}

void ProgressTimer::setMidpoint(const Point& midpoint) {
    m_midpoint = {std::clamp(midpoint.x, 0.0f, 1.0f), std::clamp(midpoint.y, 0.0f, 1.0f)};
    m_isDirty = true;
}

void ProgressTimer::setBarChangeRate(const Point& rate) {
    m_barChangeRate = rate;
    m_isDirty = true;
}

void ProgressTimer::setReversed(bool isReversed) {
    m_isReversed = isReversed;
    m_isDirty = true;
}

Color3 ProgressTimer::getColor() const {
    return m_sprite ? m_sprite->getColor() : kWhite;
}

void ProgressTimer::setColor(const Color3& color) {
    if (m_sprite) {
        m_sprite->setColor(color);
    }
}

uint8_t ProgressTimer::getOpacity() const {
    return m_sprite ? m_sprite->getOpacity() : 255;
}

void ProgressTimer::setOpacity(uint8_t opacity) {
    if (m_sprite) {
        m_sprite->setOpacity(opacity);
    }
}

void ProgressTimer::refreshBar() {
    const float share = m_percentage / 100;
    const auto side = [share](float rate, float midpoint) {
        // At rate 0 a side keeps its full length, at rate 1 it shrinks with the share. For 25
        // percent, rate 1 and midpoint 0, the start of -0.125 is clamped to 0 and the bar covers 0
        // to 0.25; with midpoint 0.5 it covers 0.375 to 0.625.
        const float length = mix(1, share, rate);
        const float start = std::clamp(midpoint - length / 2, 0.0f, 1 - length);
        return std::pair(start, start + length);
    };
    const auto [left, right] = side(m_barChangeRate.x, m_midpoint.x);
    const auto [bottom, top] = side(m_barChangeRate.y, m_midpoint.y);
    m_quads.resize(1);
    m_quads.edit()[0] = {vertexAt(m_source, {left, top}), vertexAt(m_source, {left, bottom}),
                         vertexAt(m_source, {right, top}), vertexAt(m_source, {right, bottom})};
}

void ProgressTimer::refreshRadial() {
    constexpr float kQuarter = std::numbers::pi_v<float> / 2;
    const float end = m_percentage / 100 * 4 * kQuarter;
    std::vector<Point> edge{edgeAt(0)};
    // The outline needs a point at each corner it passes, at 45 degrees and then every 90. At 50
    // percent the points are the top, two corners and the bottom, which makes three triangles.
    for (float corner = kQuarter / 2; corner < end; corner += kQuarter) {
        edge.push_back(edgeAt(corner));
    }
    edge.push_back(edgeAt(end));

    // A fan of triangles; as quads, their last corner is doubled.
    m_quads.resize(edge.size() - 1);
    const std::span<Quad> quads = m_quads.edit();
    const auto place = [this](Point point) {
        // Mirrored before the vertex is made, so position and texture coordinates move together
        // and the picture itself is not mirrored.
        return vertexAt(m_source, {m_isReversed ? 1 - point.x : point.x, point.y});
    };
    for (size_t i = 0; i < quads.size(); ++i) {
        quads[i] = {place({0.5f, 0.5f}), place(edge[i]), place(edge[i + 1]), place(edge[i + 1])};
    }
}

void ProgressTimer::draw() {
    if (!m_sprite || !m_sprite->getTexture() || m_percentage == 0 || getOpacity() == 0) {
        return;
    }
    const Quad& source = m_sprite->getQuad();
    // A change made on the sprite itself sets no flag here, so its quad is compared byte by byte.
    if (m_isDirty || std::memcmp(&source, &m_source, sizeof(source)) != 0) {
        m_isDirty = false;
        m_source = source;
        if (m_type == Type::Bar) {
            refreshBar();
        } else {
            refreshRadial();
        }
    }
    const Texture* texture = m_sprite->getTexture();
    Program* own = m_sprite->getProgram();
    Renderer::instance().draw(
        m_quads.place(getWorldMatrix(), getWorldRevision()),
        {texture, own ? own : ProgramCache::instance().forTextures(texture->getFormat()),
         m_sprite->getBlending()});
}

}  // namespace engine
