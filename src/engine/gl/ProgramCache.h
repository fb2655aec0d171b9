#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/gl/Program.h"

namespace engine {

enum class PixelFormat;

// The shader programs by name, the engine's own among them.
class ProgramCache {
public:
    static constexpr std::string_view kTexture = "ShaderPositionTextureColor";
    static constexpr std::string_view kColor = "ShaderPositionColor";
    // For textures that hold nothing but coverage, as texts do.
    static constexpr std::string_view kCoverage = "ShaderPositionTextureA8Color";
    // Blends towards the uniform u_color by u_ratio.
    static constexpr std::string_view kColorBlend = "ShaderPositionTextureColorBlend";

    // The stages of the standard programs, to be paired with fragments of one's own.
    static const char* textureVertexSource();
    static const char* textureFragmentSource();
    static const char* colorVertexSource();

    static ProgramCache& instance();

    // What textures of a format are drawn with, and what has no texture.
    Program* forTextures(PixelFormat format);
    Program* forColors();

    // Null when there is none of that name.
    Program* get(std::string_view name);
    void add(std::string_view name, Program* program);

private:
    void loadDefaults();

    // Needed for every node that is drawn, so not looked up by name.
    Program* m_texture = nullptr;
    Program* m_coverage = nullptr;
    Program* m_color = nullptr;
    std::map<std::string, Ref<Program>, std::less<>> m_programs;
};

}  // namespace engine
