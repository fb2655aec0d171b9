/*
 * Holds the engine's GLSL sources and builds them into programs kept by name. Each way to a
 * program goes through loadDefaults(), so no setup call is needed, but the first request must come
 * with a current GL context. The programs for ordinary drawing are also kept as plain pointers,
 * while the map holds the references.
 */
#include "engine/gl/ProgramCache.h"

#include <array>

#include "engine/Texture.h"

namespace engine {
namespace {

constexpr const char* kTextureVertex = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 u_MVPMatrix;
varying lowp vec4 v_fragmentColor;
varying mediump vec2 v_texCoord;
void main() {
    gl_Position = u_MVPMatrix * a_position;
    v_fragmentColor = a_color;
    v_texCoord = a_texCoord;
})";

// Opacity reaches the picture through the vertex alpha, and through the vertex rgb too when
// vertexColor() has premultiplied it.
constexpr const char* kTextureFragment = R"(
precision lowp float;
varying vec4 v_fragmentColor;
varying mediump vec2 v_texCoord;
uniform sampler2D u_texture;
void main() {
    gl_FragColor = v_fragmentColor * texture2D(u_texture, v_texCoord);
})";

constexpr const char* kColorVertex = R"(
attribute vec4 a_position;
attribute vec4 a_color;
uniform mat4 u_MVPMatrix;
varying lowp vec4 v_fragmentColor;
void main() {
    gl_Position = u_MVPMatrix * a_position;
    v_fragmentColor = a_color;
})";

constexpr const char* kColorFragment = R"(
precision lowp float;
varying vec4 v_fragmentColor;
void main() {
    gl_FragColor = v_fragmentColor;
})";

// Only the texel's alpha is read, so the tint is all the vertex's: coverage 0.5 under (1, 0, 0, 1)
// gives (0.5, 0, 0, 0.5), which is premultiplied.
constexpr const char* kCoverageFragment = R"(
precision lowp float;
varying vec4 v_fragmentColor;
varying mediump vec2 v_texCoord;
uniform sampler2D u_texture;
void main() {
    gl_FragColor = v_fragmentColor * texture2D(u_texture, v_texCoord).a;
})";

// Leads the picture towards one colour and keeps its shape.
constexpr const char* kColorBlendFragment = R"(
precision lowp float;
varying vec4 v_fragmentColor;
varying mediump vec2 v_texCoord;
uniform sampler2D u_texture;
uniform vec4 u_color;
uniform float u_ratio;
void main() {
    vec4 texel = texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(mix(texel.rgb, u_color.rgb * texel.a, u_ratio), texel.a) * v_fragmentColor.a;
})";

struct Default {
    std::string_view name;
    const char* vertex;
    const char* fragment;
};

// The coverage and blend programs reuse the texture vertex stage, since their fragments read the
// same varyings.
constexpr std::array kDefaults{
    Default{ProgramCache::kTexture, kTextureVertex, kTextureFragment},
    Default{ProgramCache::kColor, kColorVertex, kColorFragment},
    Default{ProgramCache::kCoverage, kTextureVertex, kCoverageFragment},
    Default{ProgramCache::kColorBlend, kTextureVertex, kColorBlendFragment},
};

}  // namespace

const char* ProgramCache::textureVertexSource() {
    return kTextureVertex;
}

const char* ProgramCache::textureFragmentSource() {
    return kTextureFragment;
}

const char* ProgramCache::colorVertexSource() {
    return kColorVertex;
}

ProgramCache& ProgramCache::instance() {
    static auto& cache = *new ProgramCache();
    return cache;
}

void ProgramCache::loadDefaults() {
    // Filled once: the get() calls below come back here, find the map filled and go straight on to
    // their lookup.
    if (m_programs.empty()) {
        for (const auto& [name, vertex, fragment] : kDefaults) {
            // A null from create() takes its place in the map too, so a source that fails is not
            // tried again at each request.
            m_programs.emplace(name, Program::create(vertex, fragment));
        }
        m_texture = get(kTexture);
        m_coverage = get(kCoverage);
        m_color = get(kColor);
    }
}

Program* ProgramCache::forTextures(PixelFormat format) {
    loadDefaults();
    return format == PixelFormat::Alpha8 ? m_coverage : m_texture;
}

Program* ProgramCache::forColors() {
    loadDefaults();
    return m_color;
}

Program* ProgramCache::get(std::string_view name) {
    loadDefaults();
    const auto found = m_programs.find(name);
    return found != m_programs.end() ? found->second.get() : nullptr;
}

void ProgramCache::add(std::string_view name, Program* program) {
    // Has to come before the insertion: a map that already holds something would never get the
    // defaults.
    loadDefaults();
    // A name that is taken keeps its program, as those of the engine do.
    m_programs.emplace(name, program);
}

}  // namespace engine
