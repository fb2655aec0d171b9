/*
 * Compiles, links and sets up shader programs, and keeps their sources so that each can be built
 * again. The constructor enters a program in a shared set, init() takes the sources and build()
 * makes the GL object, which restoreAll() repeats for the whole set. The setters go through
 * Renderer::useProgram() first, because glUniform calls act on the program in use. A name of 0
 * means there is nothing to draw with.
 */
#include "engine/gl/Program.h"

#include <GLES2/gl2.h>

#include <unordered_set>

#include "engine/Matrix.h"
#include "engine/gl/Renderer.h"
#include "framework/core/Log.h"

namespace engine {
namespace {

std::unordered_set<Program*>& programs() {
    static auto& all = *new std::unordered_set<Program*>();
    return all;
}

void logInfo(const char* what, GLuint name, decltype(glGetShaderInfoLog) getInfo) {
    char text[1024] = "";
    getInfo(name, sizeof(text), nullptr, text);
    logMessage(LogLevel::Error, "Program", "%s: %s", what, text);
}

GLuint compile(GLenum type, const std::string& source) {
    const GLuint shader = glCreateShader(type);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint isCompiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (!isCompiled) {
        logInfo("a shader does not compile", shader, glGetShaderInfoLog);
        glDeleteShader(shader);
        return 0;
    }
    return shader;
}

}  // namespace

Program* Program::create(const std::string& vertexSource, const std::string& fragmentSource) {
    return make<Program>(vertexSource, fragmentSource);
}

Program::Program() {
    programs().insert(this);
}

Program::~Program() {
    programs().erase(this);
    destroy();
}

void Program::destroy() {
    if (m_name) {
        // Draws the quads still waiting for this program, so it must come while m_name is set and
        // before the deletion.
        Renderer::instance().forgetProgram(m_name);
        glDeleteProgram(m_name);
        m_name = 0;
    }
}

bool Program::init(const std::string& vertexSource, const std::string& fragmentSource) {
    m_vertexSource = vertexSource;
    m_fragmentSource = fragmentSource;
    destroy();
    return build();
}

void Program::restoreAll() {
    for (Program* program : programs()) {
        // The old names went with the surface, so they are dropped without glDeleteProgram, which
        // could hit a new program of the same number. Renderer::restore() has to come before, or
        // useProgram() may take a new name for the one in use.
        program->m_name = 0;
    }
    for (Program* program : programs()) {
        program->build();
    }
}

bool Program::build() {
    const GLuint vertex = compile(GL_VERTEX_SHADER, m_vertexSource);
    const GLuint fragment = vertex ? compile(GL_FRAGMENT_SHADER, m_fragmentSource) : 0;
    if (!fragment) {
        // GL ignores a 0 here, so this also serves when the vertex shader failed.
        glDeleteShader(vertex);
        return false;
    }
    const GLuint program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    // Locations bound here take effect only at the link below, and Renderer::bindBuffers() relies
    // on them.
    glBindAttribLocation(program, kPositionAttribute, "a_position");
    glBindAttribLocation(program, kColorAttribute, "a_color");
    glBindAttribLocation(program, kTexCoordAttribute, "a_texCoord");
    glLinkProgram(program);
    // This only marks them: GL keeps attached shaders until the program goes.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint isLinked = GL_FALSE;
    glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        logInfo("a program does not link", program, glGetProgramInfoLog);
        glDeleteProgram(program);
        return false;
    }
    m_name = program;
    m_matrixLocation = getUniformLocation("u_MVPMatrix");
    setUniform("u_texture", 0);
    // A program without this uniform gives location -1, which glUniform1i ignores.
    setUniform("u_mask", 1);
    return true;
}

int Program::getUniformLocation(const char* name) const {
    return glGetUniformLocation(m_name, name);
}

void Program::use() {
    Renderer::instance().useProgram(m_name);
}

void Program::setMatrix(const Matrix& matrix) {
    use();
    glUniformMatrix4fv(m_matrixLocation, 1, GL_FALSE, matrix.data());
}

void Program::setUniform(const char* name, int value) {
    use();
    glUniform1i(getUniformLocation(name), value);
}

void Program::setUniform(const char* name, float value) {
    use();
    glUniform1f(getUniformLocation(name), value);
}

void Program::setUniform(const char* name, float x, float y, float z, float w) {
    use();
    glUniform4f(getUniformLocation(name), x, y, z, w);
}

}  // namespace engine
