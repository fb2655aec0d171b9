/*
 * Flushes the renderer, so that drawing still waiting there is in the picture, then reads the
 * whole frame back as RGBA.
 */
#include "framework/ui/diagnosis/WNGrab.h"

#include <GLES2/gl2.h>

#include "engine/GLView.h"
#include "engine/gl/Renderer.h"

namespace lussetApp::ui {

engine::Image* WNGrab::grab() {
    engine::Renderer::instance().flush();
    const engine::Size& size = engine::GLView::instance().getFrameSize();
    const int width = static_cast<int>(size.width);
    const int height = static_cast<int>(size.height);
    // Four bytes a pixel make rows that fit OpenGL's default alignment of four, so no padding is
    // added. The cast keeps the product from overflowing an int.
    std::vector<uint8_t> pixels(size_t(width) * height * 4);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return engine::Image::createFromDrawing(width, height, std::move(pixels), true);
}

}  // namespace lussetApp::ui
