/*
 * Draws two pictures over the bars around the design space once a frame's scene is done.
 * setImages() stores four names, and the first draw() after reloadTextures() calls layOut(), which
 * picks the pair for the present screen, loads it and works out the places. Later frames reuse
 * textures and places until reloadTextures() is called again. The placing functions are pure
 * arithmetic on sizes, free of OpenGL.
 */
#include "framework/platform/LTBorder.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cmath>

#include "engine/GLView.h"
#include "engine/TextureCache.h"
#include "engine/gl/MatrixStack.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"

namespace lussetBase {

namespace {

engine::Size pixelSize(const engine::Texture& texture) {
    return {static_cast<float>(texture.getPixelWidth()),
            static_cast<float>(texture.getPixelHeight())};
}

engine::Quad makeQuad(const engine::Rect& place) {
    const engine::Color4 white{255, 255, 255, 255};
    // Corners go upper left, lower left, upper right, lower right; the texture's v is 0 at the
    // picture's upper edge.
    return {{place.minX(), place.maxY(), 0, white, 0, 0},
            {place.minX(), place.minY(), 0, white, 0, 1},
            {place.maxX(), place.maxY(), 0, white, 1, 0},
            {place.maxX(), place.minY(), 0, white, 1, 1}};
}

}  // namespace

LTBorder* LTBorder::shared() {
    // Not destroyed at exit, so the pointer that registerDraw() gives the director stays valid.
    static LTBorder* const border = new LTBorder;
    return border;
}

void LTBorder::setImages(std::string top, std::string bottom, std::string left, std::string right) {
    m_images = {std::move(top), std::move(bottom), std::move(left), std::move(right)};
}

void LTBorder::reloadTextures() {
    m_isLaidOut = false;
    m_textures = {};
}

LTBorder::Pair LTBorder::placeAboveAndBelow(const engine::Size& frame, const engine::Rect& viewport,
                                            float heightMargin, const engine::Size& top,
                                            const engine::Size& bottom) {
    // Example without margin: a frame of 1080 x 1920 and a viewport 1620 high leave bars of 150. A
    // top picture of 1080 x 100 needs scale 1 for the width and 1.5 for the bar, so it gets 1.5
    // and lies at x -270, y 1770, 1620 wide and 150 high. A margin of 50 makes the upper bar 100
    // and the lower one 200.
    const float bar = (frame.height - std::ceil(viewport.height)) / 2;
    const float topScale =
        std::max({frame.width / top.width, (bar - heightMargin) / top.height, 1.0f});
    // Starts from topScale, so the bottom picture is enlarged at least as much as the top one. The
    // width is taken from the top picture for both, so the two must be equally wide.
    const float bottomScale =
        std::max({frame.width / top.width, (bar + heightMargin) / bottom.height, topScale});
    const auto place = [&](float y, float scale, float height) {
        // The scaled picture is at least as wide as the frame; half of the surplus sticks out on
        // either side, which centres it.
        const float overhang = std::abs(frame.width - top.width * scale) / 2;
        return engine::Rect(-overhang, y, frame.width + 2 * overhang, height * scale);
    };
    return {place(frame.height - bar + heightMargin, topScale, top.height),
            place(bar + heightMargin - bottom.height * bottomScale, bottomScale, bottom.height)};
}

LTBorder::Pair LTBorder::placeAtSides(const engine::Size& frame, const engine::Rect& viewport,
                                      const engine::Size& left) {
    // Example: a frame of 2400 x 1080 and a viewport 1920 wide leave bars of 240. A picture of 200
    // x 1080 gets scale 1.2, becoming 240 x 1296, with 108 pixels beyond the upper and lower
    // edges. The left one starts at x 0, the right one at 2160. Both use the left picture's size.
    const float bar = (frame.width - viewport.width) / 2;
    const float scale = std::max({bar / left.width, frame.height / left.height, 1.0f});
    const float overhang = std::abs(frame.height - left.height * scale) / 2;
    const float width = left.width * scale;
    const float height = frame.height + 2 * overhang;
    return {engine::Rect(bar - width, -overhang, width, height),
            engine::Rect(frame.width - bar, -overhang, width, height)};
}

void LTBorder::layOut() {
    const engine::GLView& view = engine::GLView::instance();
    const engine::Size frame = view.getFrameSize();
    const engine::Rect viewport = view.getViewport();
    // Rounded up, so a viewport of 1079.6 on a frame of 1080 counts as full width and the bars are
    // looked for above and below.
    const bool isAtSides = frame.width != std::ceil(viewport.width);
    // Set before loading, so that a missing picture isn't tried again in each frame, but after the
    // next reloadTextures().
    m_isLaidOut = true;
    for (int side = 0; side < 2; ++side) {
        // m_images holds top, bottom, left, right in this order; the sides begin at index 2.
        m_textures[side] =
            engine::TextureCache::instance().add(m_images[isAtSides ? side + 2 : side]);
    }
    if (!m_textures[0] || !m_textures[1]) {
        // One picture alone isn't drawn. Emptying both lets draw() test just the first.
        m_textures = {};
    } else if (isAtSides) {
        m_places = placeAtSides(frame, viewport, pixelSize(*m_textures[0]));
    } else {
        m_places = placeAboveAndBelow(frame, viewport, view.getHeightMargin(),
                                      pixelSize(*m_textures[0]), pixelSize(*m_textures[1]));
    }
}

void LTBorder::draw() {
    if (!m_isLaidOut) {
        layOut();
    }
    if (m_textures[0]) {
        const engine::Size frame = engine::GLView::instance().getFrameSize();
        engine::Renderer& renderer = engine::Renderer::instance();
        engine::MatrixStack& projection = engine::MatrixStack::projection();
        // Whatever the renderer has gathered belongs to the scene and must go out before the
        // viewport and projection change.
        renderer.flush();
        glViewport(0, 0, static_cast<int>(frame.width), static_cast<int>(frame.height));
        projection.push();
        // One unit is one pixel from the lower left, as the placing functions reckon.
        projection.load(engine::Matrix::orthographic(0, frame.width, 0, frame.height, -1, 1));
        for (int side = 0; side < 2; ++side) {
            const engine::Quad quad = makeQuad(m_places[side]);
            renderer.draw(
                {&quad, 1},
                {.texture = m_textures[side],
                 .program = engine::ProgramCache::instance().get(engine::ProgramCache::kTexture),
                 .blending = m_textures[side]->isPremultiplied() ? engine::Blending::kPremultiplied
                                                                 : engine::Blending::kAlpha});
        }
        // The quads must go out while the pixel projection is still on the stack.
        renderer.flush();
        projection.pop();
    }
    // The next frame starts with it, whatever the scene has chosen. It sets the viewport too.
    engine::Director::instance().setProjection(engine::Projection::Perspective);
}

}  // namespace lussetBase
