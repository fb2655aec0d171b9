#pragma once

#include <string>

#include "engine/Object.h"

namespace engine {

struct Matrix;

// A shader program. Attributes are always a_position, a_color and a_texCoord; the uniforms
// u_MVPMatrix and u_texture are set by whoever draws.
class Program : public Object {
public:
    static constexpr int kPositionAttribute = 0;
    static constexpr int kColorAttribute = 1;
    static constexpr int kTexCoordAttribute = 2;

    // Null, with a line in the log, when it doesn't compile or link.
    static Program* create(const std::string& vertexSource, const std::string& fragmentSource);

    Program();
    ~Program() override;
    // Also builds a program anew in place.
    bool init(const std::string& vertexSource, const std::string& fragmentSource);
    // Builds all of them anew after the GL surface was lost.
    static void restoreAll();

    uint32_t getName() const { return m_name; }
    int getUniformLocation(const char* name) const;
    // These put the program into use.
    void use();
    void setMatrix(const Matrix& matrix);
    void setUniform(const char* name, int value);
    void setUniform(const char* name, float value);
    void setUniform(const char* name, float x, float y, float z, float w);

private:
    bool build();
    void destroy();

    std::string m_vertexSource;
    std::string m_fragmentSource;
    uint32_t m_name = 0;
    int m_matrixLocation = -1;
};

}  // namespace engine
