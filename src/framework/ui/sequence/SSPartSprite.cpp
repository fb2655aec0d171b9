/*
 * Turns the description of a part's picture into a textured quad with its blending and, for a
 * coloured part, a program. show() sets all of this up and hands the quad back, so that a caller
 * can move its corners and set it again. draw() later passes the opacity that show() kept. The
 * colour programs are built on first use and shared by way of the engine's cache.
 */
#include "framework/ui/sequence/SSPartSprite.h"

#include "engine/Texture.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"
#include "framework/core/TextFormat.h"

using engine::BlendFactor;
using engine::Blending;

namespace {

// The colours replace the vertices' own, so the part's opacity comes as a uniform.
constexpr const char* kFragment = R"(
precision mediump float;
varying lowp vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float u_alpha;
void main() {
    vec4 texel = texture2D(u_texture, v_texCoord);
    vec3 pixel = texel.rgb / max(texel.a, 0.004);
    vec3 tint = v_fragmentColor.rgb * v_fragmentColor.a;
    float rest = 1.0 - v_fragmentColor.a;
    gl_FragColor = vec4(%s, texel.a * u_alpha);
})";

// Stands in the order of SSColorBlend, which programOf() uses as the index. The second text takes
// the place of %s in kFragment. At strength 0 tint is 0 and rest is 1, so each of the four leaves
// the pixel as it is.
constexpr struct {
    const char* name;
    const char* color;
} kPrograms[] = {
    {"PartColorMix", "pixel * rest + tint"},
    {"PartColorMultiply", "pixel * rest + pixel * tint"},
    {"PartColorAdd", "pixel + tint"},
    {"PartColorSubtract", "pixel - tint"},
};

// By the file's blend type, for parts without and with colours of their own.
constexpr Blending kPlain[] = {
    {BlendFactor::One, BlendFactor::OneMinusSourceAlpha},
    {BlendFactor::DestinationColor, BlendFactor::OneMinusSourceAlpha},
    {BlendFactor::One, BlendFactor::One},
    {BlendFactor::Zero, BlendFactor::OneMinusSourceColor},
};
// The colour programs divide the texel by its alpha, so mix and add weigh the source by its alpha
// here, where kPlain takes it at One.
constexpr Blending kTinted[] = {
    {BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha},
    {BlendFactor::DestinationColor, BlendFactor::Zero},
    {BlendFactor::SourceAlpha, BlendFactor::One},
    {BlendFactor::OneMinusSourceAlpha, BlendFactor::OneMinusSourceColor},
};

}  // namespace

// A program that can't be made isn't remembered, so the next call for the same blend tries again.
engine::Program* SSPartSprite::programOf(SSColorBlend blend) {
    const auto& [name, color] = kPrograms[size_t(blend)];
    engine::ProgramCache& programs = engine::ProgramCache::instance();
    if (!programs.get(name)) {
        const engine::Ref<engine::Program> program = engine::Program::create(
            engine::ProgramCache::textureVertexSource(), formatText(kFragment, color));
        if (!program) {
            return nullptr;
        }
        programs.add(name, program);
    }
    // Asked of the cache again because the reference above ends with its block; the caller gets a
    // bare pointer.
    return programs.get(name);
}

engine::Quad SSPartSprite::show(const SSPartPicture& picture) {
    engine::Program* program = picture.colorBlend ? programOf(*picture.colorBlend) : nullptr;
    // The program decides, not the wish for colours: when it is null, the blending, the vertex
    // colours and draw() all go the plain way.
    m_isTinted = program;
    m_strength = picture.opacity;
    setProgram(program);
    setTexture(picture.texture);
    setTextureRect(picture.source);
    // The cast makes a negative number huge, so one comparison covers both ends. For an unknown
    // type no blending is set here.
    if (size_t(picture.alphaBlend) < std::size(kPlain)) {
        setBlending((m_isTinted ? kTinted : kPlain)[picture.alphaBlend]);
    }

    engine::Quad quad;
    engine::setPositions(quad, engine::Rect({}, picture.source.size()));
    if (picture.texture) {
        const engine::Size size = picture.texture->getContentSize();
        // Points become shares of the texture: a source from 32 to 96 in a texture 128 wide gives
        // 0.25 and 0.75. A flip swaps the two and leaves the positions alone.
        float left = picture.source.minX() / size.width;
        float right = picture.source.maxX() / size.width;
        float top = picture.source.minY() / size.height;
        float bottom = picture.source.maxY() / size.height;
        if (picture.isFlippedX) {
            std::swap(left, right);
        }
        if (picture.isFlippedY) {
            std::swap(top, bottom);
        }
        engine::setTexCoords(quad, left, top, right, bottom);
    }
    if (m_isTinted) {
        quad.topLeft.color = picture.corners[0];
        quad.topRight.color = picture.corners[1];
        quad.bottomLeft.color = picture.corners[2];
        quad.bottomRight.color = picture.corners[3];
    } else {
        // The opacity has to lie between 0 and 1 to fit the byte; 0.5 gives 127.
        engine::setColor(
            quad,
            engine::vertexColor(picture.color, static_cast<uint8_t>(picture.opacity * 255), true));
    }
    setQuad(quad);
    return quad;
}

// A plain part has its opacity in the vertices already, so only a tinted one needs the flush and
// the uniform.
void SSPartSprite::draw() {
    if (!getTexture() || getTextureRect().size() == engine::Size()) {
        return;
    }
    if (m_isTinted) {
        // The uniform holds for all that is drawn with the program until its next change.
        engine::Renderer::instance().flush();
        getProgram()->setUniform("u_alpha", m_strength);
    }
    Sprite::draw();
}
