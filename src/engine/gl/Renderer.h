#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/Matrix.h"
#include "engine/gl/Blending.h"
#include "engine/gl/Quad.h"

namespace engine {

class Program;
class Texture;

// What quads are drawn with. Neighbours that agree in it are one draw call.
struct Material {
    const Texture* texture = nullptr;
    Program* program = nullptr;
    Blending blending;
    // A second texture for programs that use one, as texture unit 1.
    const Texture* mask = nullptr;

    friend bool operator==(const Material&, const Material&) = default;
};

// Collects quads and hands them to OpenGL in as few calls as their order allows. Whoever calls
// OpenGL directly calls flush() before and invalidateState() after; whoever changes a uniform calls
// flush() before the change, and again once the quads that it is meant for are drawn.
class Renderer {
public:
    static Renderer& instance();

    // The quads are placed already; the projection is the one in force now. Those that can't be
    // seen are left out.
    void draw(std::span<const Quad> quads, const Material& material);
    // Whether any of them can be seen.
    bool isSeen(std::span<const Quad> quads) const;
    void flush();
    void invalidateState();
    // Makes the buffers anew after the GL surface was lost.
    void restore();

    void bindTexture(int unit, uint32_t name);
    void useProgram(uint32_t name);
    void setBlending(const Blending& blending);
    // Draws what was collected with the texture, whose pixels are about to change or to go.
    void finishTexture(const Texture* texture);
    // OpenGL gives the names of what was deleted to others.
    void forgetTexture(uint32_t name);
    void forgetProgram(uint32_t name);

    void beginFrame();
    // Of the frame so far.
    size_t getDrawCallCount() const { return m_drawCalls; }
    size_t getQuadCount() const { return m_quadCount; }
    // How often quads were handed over.
    size_t getUploadCount() const { return m_uploads; }

private:
    struct Batch {
        Material material;
        size_t first;
        size_t count;
    };

    void createBuffers();
    void bindBuffers();
    void drawBatch(const Batch& batch);

    std::vector<Quad> m_quads;
    std::vector<Batch> m_batches;
    // The one that the collected quads are meant for.
    Matrix m_projection;
    uint64_t m_projectionRevision = 0;
    uint32_t m_vertexBuffer = 0;
    uint32_t m_indexBuffer = 0;

    uint32_t m_program = 0;
    std::array<uint32_t, 2> m_textures{};
    int m_textureUnit = -1;
    Blending m_blending;
    bool m_isBlendingKnown = false;

    size_t m_drawCalls = 0;
    size_t m_quadCount = 0;
    size_t m_uploads = 0;
};

}  // namespace engine
