#pragma once

#include "engine/Texture.h"

namespace Quest {

// While it lives, pictures are loaded in all their colours: for large ones, whose shades would show
// steps.
class FullColours {
public:
    FullColours() { engine::Texture::setDefaultFormat(engine::PixelFormat::Rgba8888); }
    ~FullColours() { engine::Texture::setDefaultFormat(m_format); }
    FullColours(const FullColours&) = delete;
    FullColours& operator=(const FullColours&) = delete;

private:
    const engine::PixelFormat m_format = engine::Texture::getDefaultFormat();
};

}  // namespace Quest
