#pragma once

#include "engine/Image.h"

struct SDL_Window;

// The phone's screen with its OpenGL ES 2 surface; without a display it exists only in memory.
class Window {
public:
    Window(int width, int height, bool isHeadless);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Size of the surface in pixels.
    int width() const { return m_width; }
    int height() const { return m_height; }
    // Exists only in memory.
    bool isHidden() const { return m_isHidden; }

    // The surface is gone with all that was in it, and there is a new one, as after a pause.
    void renewSurface();
    void present();
    // Directs OpenGL to this surface. True when the engine may still think of another one: when
    // OpenGL was directed elsewhere, and at the first call.
    bool makeCurrent();
    // What was drawn since the last present().
    engine::Ref<engine::Image> picture() const;

private:
    void createSurface();

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    int m_width = 0;
    int m_height = 0;
    bool m_isHidden = false;
    bool m_isNew = true;
};
