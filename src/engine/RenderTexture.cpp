#include "engine/RenderTexture.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cmath>

#include "engine/Director.h"
#include "engine/FileUtils.h"
#include "engine/GLView.h"
#include "engine/Image.h"
#include "engine/Sprite.h"
#include "engine/Texture.h"
#include "engine/gl/MatrixStack.h"
#include "engine/gl/Renderer.h"

namespace engine {

// What holds outside of begin() and end().
struct RenderTexture::Saved {
    GLint framebuffer = 0;
    std::optional<GLView::Target> target;
    std::optional<Rect> scissor;
};

RenderTexture* RenderTexture::create(float width, float height) {
    return make<RenderTexture>(width, height);
}

RenderTexture::RenderTexture() = default;

RenderTexture::~RenderTexture() {
    if (m_framebuffer) {
        glDeleteFramebuffers(1, &m_framebuffer);
    }
}

bool RenderTexture::init(float width, float height) {
    if (width <= 0 || height <= 0) {
        return false;
    }
    m_size = {width, height};
    const float wanted = Director::instance().getContentScaleFactor();
    const float scale = std::min(wanted, Texture::getMaxSide() / std::max(width, height));
    Texture* texture = Texture::createEmpty(static_cast<int>(std::ceil(width * scale)),
                                            static_cast<int>(std::ceil(height * scale)));
    if (!texture) {
        return false;
    }
    m_sprite = Sprite::createWithTexture(texture);
    // OpenGL draws from the bottom up.
    m_sprite->setFlipY(true);
    m_sprite->setScale(wanted / scale);
    addChild(m_sprite);
    return true;
}

void RenderTexture::begin() {
    Renderer::instance().flush();
    GLView& view = GLView::instance();
    m_saved = std::make_unique<Saved>();
    m_saved->target = view.getTarget();
    m_saved->scissor = view.getScissor();
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &m_saved->framebuffer);

    const Texture* texture = m_sprite->getTexture();
    if (!m_framebuffer) {
        glGenFramebuffers(1, &m_framebuffer);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->getName(),
                           0);

    const Size pixels{static_cast<float>(texture->getPixelWidth()),
                      static_cast<float>(texture->getPixelHeight())};
    view.setScissor({});
    view.setTarget(GLView::Target{Rect({}, pixels), pixels.width / m_size.width});
    view.applyViewport();
    MatrixStack::projection().push();
    MatrixStack::projection().load(
        Matrix::orthographic(0, m_size.width, 0, m_size.height, -1024, 1024));
    MatrixStack::modelView().push();
    MatrixStack::modelView().loadIdentity();
}

void RenderTexture::beginWithClear(const Color4& color) {
    begin();
    const float alpha = color.a / 255.0f;
    glClearColor(color.r / 255.0f * alpha, color.g / 255.0f * alpha, color.b / 255.0f * alpha,
                 alpha);
    glClear(GL_COLOR_BUFFER_BIT);
}

void RenderTexture::end() {
    if (!m_saved) {
        return;
    }
    Renderer::instance().flush();
    MatrixStack::modelView().pop();
    MatrixStack::projection().pop();
    glBindFramebuffer(GL_FRAMEBUFFER, m_saved->framebuffer);
    GLView& view = GLView::instance();
    view.setTarget(m_saved->target);
    view.applyViewport();
    view.setScissor(m_saved->scissor);
    m_saved.reset();
}

Image* RenderTexture::createImage(bool isFlipped) const {
    const Texture* texture = m_sprite->getTexture();
    const int width = texture->getPixelWidth();
    const int height = texture->getPixelHeight();
    std::vector<uint8_t> pixels(size_t(width) * height * 4);
    GLint bound = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glBindFramebuffer(GL_FRAMEBUFFER, bound);
    return Image::createFromDrawing(width, height, std::move(pixels), isFlipped);
}

bool RenderTexture::saveToFile(const std::string& name) const {
    const Ref<Image> image = createImage();
    return image && image->saveToPng(FileUtils::getWritablePath() + name);
}

}  // namespace engine
