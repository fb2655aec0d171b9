/*
 * Draws a sprite through a mask by rendering it once into a texture of the mask's size and
 * multiplying that with the mask's alpha in a shader. The create functions prepare the sprites and
 * end in init, which keeps the mask's texture and calls changeObject for the picture. What is
 * shown is a snapshot: later changes to the content appear only after another changeObject.
 */
#include "ui/widgets/CCMask.h"

#include "engine/Image.h"
#include "engine/RenderTexture.h"
#include "engine/Texture.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"

using engine::ProgramCache;
using engine::Sprite;

namespace {

constexpr const char* kMaskProgram = "KorvelCCMaskShader";
// Both textures are read at the same coordinate, which works because the canvas is as large as the
// mask. A mask alpha of 0.5 halves colour and alpha alike, and 0 leaves nothing.
constexpr const char* kMaskFragment = R"(
precision lowp float;
varying vec4 v_fragmentColor;
varying mediump vec2 v_texCoord;
uniform sampler2D u_texture;
uniform sampler2D u_mask;
void main() {
    gl_FragColor = v_fragmentColor * texture2D(u_texture, v_texCoord) *
                   texture2D(u_mask, v_texCoord).a;
})";

engine::Program* maskProgram() {
    ProgramCache& programs = ProgramCache::instance();
    // Built on first use and then shared by name among the masks.
    if (!programs.get(kMaskProgram)) {
        programs.add(kMaskProgram,
                     engine::Program::create(ProgramCache::textureVertexSource(), kMaskFragment));
    }
    return programs.get(kMaskProgram);
}

}  // namespace

CCMask* CCMask::create(Sprite* mask, Sprite* content) {
    return engine::make<CCMask>(mask, content);
}

CCMask* CCMask::createFromCorner(const std::string& mask, const std::string& picture,
                                 const engine::Point& place, float scale,
                                 const engine::Point& anchor) {
    Sprite* const content = Sprite::create(picture);
    if (content) {
        content->setScale(scale);
        content->setAnchorPoint(anchor);
        content->setPosition(place);
    }
    // Either sprite may be null here; init turns that down.
    return create(Sprite::create(mask), content);
}

CCMask* CCMask::createFromMiddle(const std::string& mask, const std::string& picture,
                                 const engine::Point& shift, float scale) {
    Sprite* const window = Sprite::create(mask);
    Sprite* const content = window ? Sprite::create(picture) : nullptr;
    if (content) {
        content->setScale(scale);
        // The centre is that of the mask's picture, so a shift of zero puts the middles on each
        // other.
        content->setPosition(engine::Rect({}, window->getContentSize()).center() + shift);
    }
    return create(window, content);
}

bool CCMask::init(Sprite* mask, Sprite* content) {
    if (!mask || !mask->getTexture() || !content) {
        return false;
    }
    // Has to be set before changeObject, which takes the canvas size from it.
    m_mask = mask->getTexture();
    setProgram(maskProgram());
    changeObject(content);
    return true;
}

void CCMask::changeObject(Sprite* content) {
    const engine::Size size = m_mask->getContentSize();
    const engine::Point place = content->getPosition();
    const engine::Point anchor = content->getAnchorPoint();
    // Mirrors the height for the canvas: with a mask 100 high, y 30 becomes 70, and an anchor of
    // 0.25 becomes 0.75. Both are put back after the visit, so the caller's sprite keeps its
    // place.
    content->setPosition({place.x, size.height - place.y});
    content->setAnchorPoint({anchor.x, 1 - anchor.y});
    const engine::Ref<engine::RenderTexture> canvas =
        engine::RenderTexture::create(size.width, size.height);
    canvas->begin();
    content->visit();
    canvas->end();
    content->setPosition(place);
    content->setAnchorPoint(anchor);
    // As a picture it can be drawn anew after the surface was lost.
    initWithTexture(engine::Texture::create(canvas->createImage()));
}

void CCMask::draw() {
    // The quad is copied anew for each draw, so a changed picture or colour reaches the buffer.
    m_placed.edit()[0] = getQuad();
    engine::Renderer::instance().draw(m_placed.place(getWorldMatrix(), getWorldRevision()),
                                      {.texture = getTexture(),
                                       .program = getProgram(),
                                       .blending = getBlending(),
                                       .mask = m_mask});
}
