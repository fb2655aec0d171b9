// OpenGL calls that do nothing, so that only the engine's own time is measured. The library finds
// these before the driver's.
#include <GLES2/gl2.h>

#include <cstring>

// What a phone would have had to take over.
size_t vertexUploads = 0;
// Counts calls and not bytes, so a small picture weighs as much as a large one.
size_t textureUploads = 0;

extern "C" {

// The parameters have to match gl2.h. A GL function that is not defined here would still be taken
// from the driver.
void glActiveTexture(GLenum) {}
void glAttachShader(GLuint, GLuint) {}
void glBindAttribLocation(GLuint, GLuint, const GLchar*) {}
void glBindBuffer(GLenum, GLuint) {}
void glBindFramebuffer(GLenum, GLuint) {}
void glBindTexture(GLenum, GLuint) {}
void glBlendFunc(GLenum, GLenum) {}
// The target is ignored, so uploads of indices count as well as those of vertices.
void glBufferData(GLenum, GLsizeiptr, const void*, GLenum) {
    ++vertexUploads;
}
void glClear(GLbitfield) {}
void glClearColor(GLfloat, GLfloat, GLfloat, GLfloat) {}
void glCompileShader(GLuint) {}
// Not 0, which in GL means that creating has failed.
GLuint glCreateProgram() {
    return 1;
}
GLuint glCreateShader(GLenum) {
    return 1;
}
void glDeleteFramebuffers(GLsizei, const GLuint*) {}
void glDeleteProgram(GLuint) {}
void glDeleteShader(GLuint) {}
void glDeleteTextures(GLsizei, const GLuint*) {}
void glDisable(GLenum) {}
void glDrawElements(GLenum, GLsizei, GLenum, const void*) {}
void glEnable(GLenum) {}
void glEnableVertexAttribArray(GLuint) {}
void glFramebufferTexture2D(GLenum, GLenum, GLenum, GLuint, GLint) {}
// Sets every byte to 1, so each name is 0x01010101. Equal names do no harm here, as binding does
// nothing; they only must not be 0.
void glGenBuffers(GLsizei count, GLuint* names) {
    std::memset(names, 1, count * sizeof(GLuint));
}
void glGenFramebuffers(GLsizei count, GLuint* names) {
    std::memset(names, 1, count * sizeof(GLuint));
}
// Textures, unlike buffers, get names of their own, so that code which compares names can tell
// them apart. After a call for one, a call for three gives 2, 3 and 4. Deleted names are not used
// again.
void glGenTextures(GLsizei count, GLuint* names) {
    static GLuint last = 0;
    for (GLsizei i = 0; i < count; ++i) {
        names[i] = ++last;
    }
}
// Gives 4096 whatever is asked and writes one value only, so a query for several, such as the
// viewport, leaves the rest untouched.
void glGetIntegerv(GLenum, GLint* value) {
    *value = 4096;
}
// Reports linking as successful, as glGetShaderiv() does for compiling.
void glGetProgramiv(GLuint, GLenum, GLint* value) {
    *value = GL_TRUE;
}
void glGetShaderiv(GLuint, GLenum, GLint* value) {
    *value = GL_TRUE;
}
// 0 is a valid place; -1 would mean that there is no such uniform.
GLint glGetUniformLocation(GLuint, const GLchar*) {
    return 0;
}
void glLinkProgram(GLuint) {}
void glPixelStorei(GLenum, GLint) {}
void glReadPixels(GLint, GLint, GLsizei, GLsizei, GLenum, GLenum, void*) {}
void glScissor(GLint, GLint, GLsizei, GLsizei) {}
void glShaderSource(GLuint, GLsizei, const GLchar* const*, const GLint*) {}
void glTexImage2D(GLenum, GLint, GLint, GLsizei, GLsizei, GLint, GLenum, GLenum, const void*) {
    ++textureUploads;
}
void glTexParameteri(GLenum, GLenum, GLint) {}
void glUniform1f(GLint, GLfloat) {}
void glUniform1i(GLint, GLint) {}
void glUniform4f(GLint, GLfloat, GLfloat, GLfloat, GLfloat) {}
void glUniformMatrix4fv(GLint, GLsizei, GLboolean, const GLfloat*) {}
void glUseProgram(GLuint) {}
void glVertexAttribPointer(GLuint, GLint, GLenum, GLboolean, GLsizei, const void*) {}
void glViewport(GLint, GLint, GLsizei, GLsizei) {}
}
