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

// What quads are drawn with. Those that agree in it are one draw call, unless something that lies
// between them covers a part of both.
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
    struct Bounds {
        float minX, minY, maxX, maxY;

        static const Bounds kNowhere;
        static const Bounds kEverywhere;
        bool overlaps(const Bounds& other) const;
        void extend(const Bounds& other);
    };
    // Quads that were handed over together.
    struct Run {
        Bounds bounds;
        size_t first = 0;
        size_t count = 0;
        size_t next = 0;  // of the same batch
    };
    struct Batch {
        Material material;
        Bounds bounds;
        size_t count;  // of quads
        size_t firstRun;
        size_t lastRun;
    };

    void createBuffers();
    void bindBuffers();
    void add(const Run& run, const Material& material);
    // True also when it runs out of tests.
    bool covers(const Batch& batch, const Bounds& bounds, int& tests) const;
    void drawBatch(const Batch& batch, size_t first);

    std::vector<Quad> m_quads;
    std::vector<Quad> m_sortedQuads;  // by batch
    std::vector<Run> m_runs;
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
