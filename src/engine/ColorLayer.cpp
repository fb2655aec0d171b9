/*
 * Draws a rectangle of the layer's content size as one quad with a colour at each corner. Setters
 * store their value and mark the quad dirty; draw rebuilds it when needed and asks fillColors for
 * the corners. The gradient overrides that step and shares the drawing, so whatever changes a
 * value that the corners depend on has to call quadChanged.
 */
#include "engine/ColorLayer.h"

#include <cmath>

#include "engine/Director.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"

namespace engine {

ColorLayer* ColorLayer::create() {
    return make<ColorLayer>();
}

ColorLayer* ColorLayer::create(const Color4& color) {
    return create(color, Director::instance().getWindowSize());
}

ColorLayer* ColorLayer::create(const Color4& color, const Size& size) {
    return makeBy<ColorLayer>([&](ColorLayer* layer) { return layer->initWithColor(color, size); });
}

bool ColorLayer::init() {
    return initWithColor({0, 0, 0, 0});
}

bool ColorLayer::initWithColor(const Color4& color) {
    return initWithColor(color, Director::instance().getWindowSize());
}

bool ColorLayer::initWithColor(const Color4& color, const Size& size) {
    if (!Layer::init()) {
        return false;
    }
    m_color = color.rgb();
    m_opacity = color.a;
    // Also marks the quad dirty, which covers the colour and opacity stored just before.
    setContentSize(size);
    return true;
}

void ColorLayer::setColor(const Color3& color) {
    m_color = color;
    quadChanged();
}

void ColorLayer::setOpacity(uint8_t opacity) {
    m_opacity = opacity;
    quadChanged();
}

void ColorLayer::setContentSize(const Size& size) {
    Layer::setContentSize(size);
    quadChanged();
}

void ColorLayer::fillColors(Color4 (&corners)[4]) const {
    for (Color4& corner : corners) {
        corner = {m_color.r, m_color.g, m_color.b, m_opacity};
    }
}

void ColorLayer::draw() {
    // Returns before the dirty flag is looked at, so changes made while the layer is invisible
    // wait until it shows again.
    if (m_opacity == 0) {
        return;
    }
    if (m_isQuadDirty) {
        m_isQuadDirty = false;
        Color4 colors[4];
        fillColors(colors);
        Quad& quad = m_quad.edit()[0];
        setPositions(quad, Rect({}, getContentSize()));
        quad.topLeft.color = colors[0];
        quad.bottomLeft.color = colors[1];
        quad.topRight.color = colors[2];
        quad.bottomRight.color = colors[3];
    }
    Renderer::instance().draw(m_quad.place(getWorldMatrix(), getWorldRevision()),
                              {nullptr, ProgramCache::instance().forColors(), m_blending});
}

// ---- GradientLayer ----

GradientLayer* GradientLayer::create(const Color4& start, const Color4& end,
                                     const Point& direction) {
    return makeBy<GradientLayer>(&GradientLayer::initWithColors, start, end, direction);
}

bool GradientLayer::init() {
    return initWithColors(m_start, m_end, m_direction);
}

bool GradientLayer::initWithColors(const Color4& start, const Color4& end, const Point& direction) {
    m_start = start;
    m_end = end;
    m_direction = direction;
    // Opacity starts at 255 so that the alphas of the two colours count in full.
    return initWithColor({start.r, start.g, start.b, 255});
}

void GradientLayer::setColor(const Color3& color) {
    // Color3 has no alpha, so the start keeps its own. The base call below keeps getColor in step.
    setStartColor({color.r, color.g, color.b, m_start.a});
    ColorLayer::setColor(color);
}

void GradientLayer::setStartColor(const Color4& color) {
    m_start = color;
    quadChanged();
}

void GradientLayer::setEndColor(const Color4& color) {
    m_end = color;
    quadChanged();
}

void GradientLayer::setDirection(const Point& direction) {
    m_direction = direction;
    quadChanged();
}

// Projects each corner onto the direction and scales the result to t between 0 and 1. For (0, -1)
// reach is 1: the top corners give along = -1 and t = 0, the start colour, and the bottom ones t =
// 1. For (1, 1) the top left corner gives 0, so t = 0.5. A zero direction gives all corners the
// start colour.
void GradientLayer::fillColors(Color4 (&corners)[4]) const {
    const float length = m_direction.length();
    const Point direction = length > 0 ? m_direction / length : Point();
    // From the corner that the direction leaves to the one it reaches.
    const float reach = std::abs(direction.x) + std::abs(direction.y);
    const Point places[] = {{-1, 1}, {-1, -1}, {1, 1}, {1, -1}};
    for (int i = 0; i < 4; ++i) {
        const float along = places[i].x * direction.x + places[i].y * direction.y;
        const float t = reach > 0 ? (along / reach + 1) / 2 : 0;
        const auto mix = [t](uint8_t start, uint8_t end) {
            return static_cast<uint8_t>(std::lround(start + (end - start) * t));
        };
        // A mixed alpha of 200 under an opacity of 128 gives 25600 / 255, cut to 100.
        corners[i] = {mix(m_start.r, m_end.r), mix(m_start.g, m_end.g), mix(m_start.b, m_end.b),
                      static_cast<uint8_t>(mix(m_start.a, m_end.a) * getOpacity() / 255)};
    }
}

}  // namespace engine
