/*
 * Owns the SDL window and the OpenGL ES 2 context that the application draws with. The constructor
 * sets up SDL, window and context in that order, and the destructor undoes them in reverse. The
 * context can be replaced while the window stays; the old one's OpenGL objects are then lost and
 * must be created anew. A picture has to be read before the frame is presented.
 */
#include "phone/Window.h"

#include <GLES2/gl2.h>
#include <SDL.h>

#include <cstdlib>
#include <stdexcept>
#include <utility>
#include <vector>

namespace {

void check(bool isGood) {
    if (!isGood) {
        throw std::runtime_error(std::string("no window: ") + SDL_GetError());
    }
}

}  // namespace

Window::Window(int width, int height, bool isHeadless)
    : m_isHidden(isHeadless || (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))) {
    if (m_isHidden) {
        // SDL_Init picks the video driver, so the hint has to come first.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    }
    check(SDL_Init(SDL_INIT_VIDEO) == 0);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 8);
    m_window = SDL_CreateWindow("Korvel", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                                height, SDL_WINDOW_OPENGL);
    check(m_window);
    createSurface();
    SDL_GL_GetDrawableSize(m_window, &m_width, &m_height);
}

void Window::createSurface() {
    m_context = SDL_GL_CreateContext(m_window);
    check(m_context);
    SDL_GL_SetSwapInterval(0);
}

void Window::renewSurface() {
    SDL_GL_DeleteContext(m_context);
    createSurface();
}

Window::~Window() {
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(m_window);
    SDL_Quit();
}

// True when the caller has to restore its drawing state: after a switch back to this context, or
// once when m_isNew was set.
bool Window::makeCurrent() {
    if (SDL_GL_GetCurrentContext() == m_context) {
        return std::exchange(m_isNew, false);
    }
    m_isNew = false;
    return SDL_GL_MakeCurrent(m_window, m_context) == 0;
}

void Window::present() {
    SDL_GL_SwapWindow(m_window);
}

engine::Ref<engine::Image> Window::picture() const {
    std::vector<uint8_t> pixels(size_t{4} * m_width * m_height);
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, m_width, m_height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // Every fourth byte is alpha; 255 makes the picture opaque whatever blending has left there.
    for (size_t i = 3; i < pixels.size(); i += 4) {
        pixels[i] = 255;
    }
    return engine::Image::createFromDrawing(m_width, m_height, std::move(pixels), true);
}
