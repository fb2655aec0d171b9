/*
 * Draws nodes into a texture and reads it back as an image. begin() saves the view's state and
 * points OpenGL, the viewport and both matrix stacks at the texture; end() undoes this, so each
 * begin() needs its end() before the next on the same object. Different render textures may nest,
 * the inner one ending first. A child sprite shows the result.
 */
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

namespace {

// Directs OpenGL to a texture for the life of the object. None is kept for longer: it would not
// outlive the surface.
class Framebuffer {
public:
    explicit Framebuffer(const Texture& texture) {
        // Asks for what is bound now instead of assuming the screen, so that objects of this class
        // can nest.
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &m_outer);
        glGenFramebuffers(1, &m_name);
        glBindFramebuffer(GL_FRAMEBUFFER, m_name);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                               texture.getName(), 0);
    }
    ~Framebuffer() {
        glBindFramebuffer(GL_FRAMEBUFFER, m_outer);
        glDeleteFramebuffers(1, &m_name);
    }
    Framebuffer(const Framebuffer&) = delete;
    Framebuffer& operator=(const Framebuffer&) = delete;

private:
    GLint m_outer = 0;
    GLuint m_name = 0;
};

}  // namespace

// What is in force from begin() to end(), and what was before.
struct RenderTexture::Saved {
    Framebuffer framebuffer;
    std::optional<GLView::Target> target;
    std::optional<Rect> scissor;
};

RenderTexture* RenderTexture::create(float width, float height) {
    return make<RenderTexture>(width, height);
}

RenderTexture::RenderTexture() = default;

RenderTexture::~RenderTexture() = default;

bool RenderTexture::init(float width, float height) {
    if (width <= 0 || height <= 0) {
        return false;
    }
    m_size = {width, height};
    const float wanted = Director::instance().getContentScaleFactor();
    // Lowers the wanted scale if the longer side would pass the limit. With a limit of 4096, a
    // wanted scale of 2 and a picture of 4096 by 1024 points, scale is 1, the texture has 4096 by
    // 1024 pixels and the sprite is scaled by 2 to make up for it.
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
    // m_sprite is a plain pointer and holds no reference, so the sprite has to stay a child.
    addChild(m_sprite);
    return true;
}

void RenderTexture::begin() {
    // What is still waiting belongs to the outer target and has to be drawn before the binding
    // changes.
    Renderer::instance().flush();
    GLView& view = GLView::instance();
    const Texture* texture = m_sprite->getTexture();
    m_saved.reset(new Saved{Framebuffer(*texture), view.getTarget(), view.getScissor()});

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
    // The colour is multiplied by its alpha: (255, 0, 0, 51) clears to (0.2, 0, 0, 0.2).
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
    // Empties m_saved, so that a second end() does nothing. The outer framebuffer is bound again
    // when this local is destroyed, at the end of the function.
    const std::unique_ptr<Saved> saved = std::move(m_saved);
    GLView& view = GLView::instance();
    view.setTarget(saved->target);
    view.applyViewport();
    view.setScissor(saved->scissor);
}

Image* RenderTexture::createImage(bool isFlipped) const {
    const Texture* texture = m_sprite->getTexture();
    const int width = texture->getPixelWidth();
    const int height = texture->getPixelHeight();
    // Four bytes a pixel, so rows need no padding at OpenGL's default alignment of 4.
    std::vector<uint8_t> pixels(size_t(width) * height * 4);
    const Framebuffer framebuffer(*texture);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return Image::createFromDrawing(width, height, std::move(pixels), isFlipped);
}

bool RenderTexture::saveToFile(const std::string& name) const {
    const Ref<Image> image = createImage();
    return image && image->saveToPng(FileUtils::getWritablePath() + name);
}

}  // namespace engine
