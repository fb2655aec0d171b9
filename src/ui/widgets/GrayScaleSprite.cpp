/*
 * Two sprites with their own shader programs: one shows its picture in grey, the other draws
 * through the shared colour blend program. The first picks its program once on loading, the second
 * sets program and uniforms anew at each draw.
 */
#include "ui/widgets/GrayScaleSprite.h"

#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"

using engine::ProgramCache;

namespace {

constexpr const char* kProgram = "GRAYSCALE_SHADER";
constexpr const char* kFragment = R"(
precision mediump float;
varying lowp vec4 v_fragmentColor;
varying mediump vec2 v_texCoord;
uniform sampler2D u_texture;
void main() {
    vec4 texel = texture2D(u_texture, v_texCoord);
    float gray = dot(texel.rgb, vec3(0.299, 0.587, 0.114));
    gl_FragColor = vec4(gray, gray, gray, texel.a) * v_fragmentColor;
})";

}  // namespace

GrayScaleSprite* GrayScaleSprite::create(const std::string& fileName) {
    return engine::makeBy<GrayScaleSprite>(&GrayScaleSprite::initWithFile, fileName);
}

bool GrayScaleSprite::initWithFile(const std::string& fileName) {
    ProgramCache& programs = ProgramCache::instance();
    // Created by the first sprite and taken from the cache by later ones.
    if (!programs.get(kProgram)) {
        programs.add(kProgram,
                     engine::Program::create(ProgramCache::textureVertexSource(), kFragment));
    }
    setProgram(programs.get(kProgram));
    return Sprite::initWithFile(fileName);
}

ColorBlendSprite* ColorBlendSprite::create(const std::string& fileName) {
    return engine::makeBy<ColorBlendSprite>(&ColorBlendSprite::initWithFile, fileName);
}

void ColorBlendSprite::draw() {
    // What was collected before may need another colour or share.
    engine::Renderer::instance().flush();
    engine::Program* program = ProgramCache::instance().get(ProgramCache::kColorBlend);
    program->setUniform("u_color", 1, 1, 1, 1);
    program->setUniform("u_ratio", 1.0f);
    setProgram(program);
    Sprite::draw();
    // Draws this sprite while its uniforms still hold, before another user of the program changes
    // them.
    engine::Renderer::instance().flush();
}
