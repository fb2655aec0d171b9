/*
 * Gathers quads and draws them in as few calls as their overlaps allow. draw() drops what can't be
 * seen and records the rest as a run, add() puts the run into a batch of the same material or
 * opens one, and flush() sorts the quads by batch, uploads them together and issues one call per
 * batch. Textures, programs and blending go through a memory of the current GL state that skips
 * repeated calls, so whoever changes that state directly must call invalidateState().
 */
#include "engine/gl/Renderer.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cstddef>
#include <limits>
#include <optional>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Texture.h"
#include "engine/gl/MatrixStack.h"
#include "engine/gl/Program.h"

namespace engine {
namespace {

// As many quads as 16-bit indices reach.
constexpr size_t kMaxQuads = 65536 / 4;
// Two triangles, which share two of the four corners.
constexpr size_t kIndicesPerQuad = 6;
// No name that OpenGL gives.
constexpr uint32_t kUnknown = 0xFFFFFFFF;

// Where what lies flat can be seen, in points; nothing where that can't be told.
std::optional<Rect> seenArea() {
    // Vertex positions are points of the window only under the window projection; under another
    // one nothing may be left out by its position.
    if (!Director::instance().isWindowProjected()) {
        return {};
    }
    const GLView& view = GLView::instance();
    const Rect window({}, view.getDesignSize());
    return view.getScissor() ? window.intersection(*view.getScissor()) : window;
}

// All four corners must lie beyond the same edge. In an area from 0 to 480, a quad from x -20 to
// -5 is outside, while one from -20 to 500 spans the area and is kept. Corners off the z = 0 plane
// may land elsewhere, so such a quad is kept as well.
bool isOutside(const Quad& quad, const Rect& area) {
    // Edges are rounded to pixels.
    constexpr float kMargin = 1;
    const auto all = [&quad](const auto& test) {
        return test(quad.topLeft) && test(quad.bottomLeft) && test(quad.topRight) &&
               test(quad.bottomRight);
    };
    return (all([&](const Vertex& v) { return v.x < area.minX() - kMargin; }) ||
            all([&](const Vertex& v) { return v.x > area.maxX() + kMargin; }) ||
            all([&](const Vertex& v) { return v.y < area.minY() - kMargin; }) ||
            all([&](const Vertex& v) { return v.y > area.maxY() + kMargin; })) &&
           all([](const Vertex& v) { return v.z == 0; });
}

// How far a batch is looked for, so that crowded screens stay quick.
constexpr size_t kFarthestBatch = 48;
// The budget of one add(), shared by the batches it passes.
constexpr int kMostTests = 512;

// The pointer is an offset into the buffer bound to GL_ARRAY_BUFFER at this moment, so that one
// has to be bound first.
void setAttribute(int index, int size, GLenum type, GLboolean isNormalized, size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, size, type, isNormalized, sizeof(Vertex),
                          reinterpret_cast<const void*>(offset));
}

}  // namespace

Renderer& Renderer::instance() {
    static auto& renderer = *new Renderer();
    return renderer;
}

void Renderer::draw(std::span<const Quad> quads, const Material& material) {
    const MatrixStack& projection = MatrixStack::projection();
    if (m_projectionRevision != projection.revision()) {
        // Waiting quads belong to the old projection, so they go out before m_projection is
        // replaced.
        flush();
        m_projectionRevision = projection.revision();
        m_projection = projection.top();
    }
    const std::optional<Rect> area = seenArea();
    Run run{.bounds = Bounds::kNowhere, .first = m_quads.size()};
    for (const Quad& quad : quads) {
        if (area && isOutside(quad, *area)) {
            continue;
        }
        if (m_quads.size() == kMaxQuads) {
            // The part gathered so far must be recorded before the flush, which draws only what
            // batches refer to. The rest of the span goes on as a new run in the emptied list.
            add(run, material);
            flush();
            run = {.bounds = Bounds::kNowhere};
        }
        for (const Vertex* corner :
             {&quad.topLeft, &quad.bottomLeft, &quad.topRight, &quad.bottomRight}) {
            // Where other corners come to lie on the screen isn't known.
            run.bounds.extend(area && corner->z == 0
                                  ? Bounds{corner->x, corner->y, corner->x, corner->y}
                                  : Bounds::kEverywhere);
        }
        ++run.count;
        m_quads.push_back(quad);
    }
    add(run, material);
}

// The inverted infinite box is the neutral start for extend(): the first corner replaces it whole,
// and it overlaps nothing.
constexpr float kFar = std::numeric_limits<float>::infinity();
constexpr Renderer::Bounds Renderer::Bounds::kNowhere{kFar, kFar, -kFar, -kFar};
constexpr Renderer::Bounds Renderer::Bounds::kEverywhere{-kFar, -kFar, kFar, kFar};

bool Renderer::Bounds::overlaps(const Bounds& other) const {
    // Neighbours share their edges, more or less.
    constexpr float kTolerance = 0.01f;
    // Boxes from 0 to 10 and from 10 to 20 don't overlap, as 10 + 0.01 < 10 fails.
    return minX + kTolerance < other.maxX && other.minX + kTolerance < maxX &&
           minY + kTolerance < other.maxY && other.minY + kTolerance < maxY;
}

void Renderer::Bounds::extend(const Bounds& other) {
    minX = std::min(minX, other.minX);
    minY = std::min(minY, other.minY);
    maxX = std::max(maxX, other.maxX);
    maxY = std::max(maxY, other.maxY);
}

// Tries the box of the whole batch first, then each run, since a batch may span wide gaps. When
// the tests run out it answers true, which costs a draw call at worst but never the order. The
// walk ends at lastRun, whose next isn't read.
bool Renderer::covers(const Batch& batch, const Bounds& bounds, int& tests) const {
    if (!batch.bounds.overlaps(bounds)) {
        return false;
    }
    for (size_t i = batch.firstRun;; i = m_runs[i].next) {
        if (--tests < 0 || m_runs[i].bounds.overlaps(bounds)) {
            return true;
        }
        if (i == batch.lastRun) {
            return false;
        }
    }
}

void Renderer::add(const Run& run, const Material& material) {
    if (run.count == 0) {
        return;
    }
    const size_t index = m_runs.size();
    m_runs.push_back(run);
    // A run that covers nothing of the latest batches can as well be drawn before them.
    size_t place = m_batches.size();
    // With 60 batches the search stops at index 12; with fewer than 48 it goes down to 0, and
    // min() keeps the unsigned difference from wrapping.
    const size_t end = place - std::min(place, kFarthestBatch);
    int tests = kMostTests;
    for (size_t i = place; i-- > end;) {
        Batch& batch = m_batches[i];
        // Checked before covers(), because a run joined to the end of its own batch is still drawn
        // after what it overlaps there. With batches A and B, a new run of A's material joins A if
        // it is clear of B; if it overlaps B, it opens a third batch behind B.
        if (batch.material == material) {
            m_runs[batch.lastRun].next = index;
            batch.lastRun = index;
            batch.count += run.count;
            batch.bounds.extend(run.bounds);
            return;
        }
        if (covers(batch, run.bounds, tests)) {
            break;
        }
        place = i;
    }
    // Runs are linked by index, so moving the later batches along breaks no link.
    m_batches.insert(m_batches.begin() + static_cast<ptrdiff_t>(place),
                     {material, run.bounds, run.count, index, index});
}

// True when the area can't be told; false for an empty span when it can.
bool Renderer::isSeen(std::span<const Quad> quads) const {
    const std::optional<Rect> area = seenArea();
    return !area || !std::all_of(quads.begin(), quads.end(),
                                 [&](const Quad& quad) { return isOutside(quad, *area); });
}

void Renderer::flush() {
    if (m_quads.empty()) {
        return;
    }
    // Runs of one batch may lie scattered in m_quads. Copied in batch order they become one
    // stretch, which a single draw call can cover.
    m_sortedQuads.clear();
    for (const Batch& batch : m_batches) {
        for (size_t i = batch.firstRun;; i = m_runs[i].next) {
            const auto first = m_quads.begin() + static_cast<ptrdiff_t>(m_runs[i].first);
            m_sortedQuads.insert(m_sortedQuads.end(), first,
                                 first + static_cast<ptrdiff_t>(m_runs[i].count));
            if (i == batch.lastRun) {
                break;
            }
        }
    }
    bindBuffers();
    glBufferData(GL_ARRAY_BUFFER, m_sortedQuads.size() * sizeof(Quad), m_sortedQuads.data(),
                 GL_STREAM_DRAW);
    // Counted in quads: batches of 3 and 5 start at 0 and 3, in the same order as the copy above.
    size_t first = 0;
    for (const Batch& batch : m_batches) {
        drawBatch(batch, first);
        first += batch.count;
    }
    ++m_uploads;
    m_quadCount += m_quads.size();
    m_quads.clear();
    m_runs.clear();
    m_batches.clear();
}

void Renderer::bindBuffers() {
    if (!m_vertexBuffer) {
        createBuffers();
    }
    glBindBuffer(GL_ARRAY_BUFFER, m_vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    setAttribute(Program::kPositionAttribute, 3, GL_FLOAT, GL_FALSE, offsetof(Vertex, x));
    // Normalized, so that colour bytes from 0 to 255 reach the shader as 0 to 1.
    setAttribute(Program::kColorAttribute, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, color));
    setAttribute(Program::kTexCoordAttribute, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, u));
}

void Renderer::createBuffers() {
    std::vector<uint16_t> indices;
    indices.reserve(kMaxQuads * kIndicesPerQuad);
    for (size_t quad = 0; quad < kMaxQuads; ++quad) {
        // The corners follow the members of Quad, so the triangles meet along the diagonal from
        // bottom left to top right. Quad 1 gets 4, 5, 6, 7, 6, 5, and the last one, 16383, ends at
        // 65535, the highest 16-bit index. The pattern is the same for all quads, so it is
        // uploaded once.
        for (const int corner : {0, 1, 2, 3, 2, 1}) {
            indices.push_back(static_cast<uint16_t>(quad * 4 + corner));
        }
    }
    glGenBuffers(1, &m_vertexBuffer);
    glGenBuffers(1, &m_indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof(uint16_t), indices.data(),
                 GL_STATIC_DRAW);
}

void Renderer::drawBatch(const Batch& batch, size_t first) {
    const Material& material = batch.material;
    // What could not be made, or not made anew, would come out black.
    if (!material.program || !material.program->getName() ||
        (material.texture && !material.texture->getName())) {
        return;
    }
    setBlending(material.blending);
    // Also puts the program into use. Only the projection is needed, as the vertices come already
    // placed.
    material.program->setMatrix(m_projection);
    if (material.texture) {
        // Units 0 and 1 are those Program::build() gives to u_texture and u_mask.
        bindTexture(0, material.texture->getName());
    }
    if (material.mask) {
        bindTexture(1, material.mask->getName());
    }
    // Only the draw itself is left out; the state and the count of calls go on as usual.
    if (!GLView::instance().isUnseen()) {
        // The last argument is a byte offset into the index buffer: a batch that starts at quad 10
        // begins at 10 * 6 * 2 = 120.
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.count * kIndicesPerQuad),
                       GL_UNSIGNED_SHORT,
                       reinterpret_cast<const void*>(first * kIndicesPerQuad * sizeof(uint16_t)));
    }
    ++m_drawCalls;
}

// Makes the next use, bind and blend calls reach GL, whatever they ask for. Blending has no value
// to spare for unknown, hence its flag.
void Renderer::invalidateState() {
    m_program = m_textures[0] = m_textures[1] = kUnknown;
    m_textureUnit = -1;
    m_isBlendingKnown = false;
}

// For a lost surface: waiting quads are dropped instead of drawn, and the buffer names are zeroed
// without deletion, so that bindBuffers() makes new ones.
void Renderer::restore() {
    m_quads.clear();
    m_runs.clear();
    m_batches.clear();
    m_vertexBuffer = m_indexBuffer = 0;
    invalidateState();
}

void Renderer::bindTexture(int unit, uint32_t name) {
    // Also for one that is bound already: its pixels may be about to change.
    if (m_textureUnit != unit) {
        m_textureUnit = unit;
        glActiveTexture(GL_TEXTURE0 + unit);
    }
    if (m_textures[unit] != name) {
        m_textures[unit] = name;
        glBindTexture(GL_TEXTURE_2D, name);
    }
}

void Renderer::useProgram(uint32_t name) {
    if (m_program != name) {
        m_program = name;
        glUseProgram(name);
    }
}

void Renderer::setBlending(const Blending& blending) {
    if (!m_isBlendingKnown || m_blending != blending) {
        m_isBlendingKnown = true;
        m_blending = blending;
        glEnable(GL_BLEND);
        glBlendFunc(static_cast<GLenum>(blending.source),
                    static_cast<GLenum>(blending.destination));
    }
}

// Waiting quads read their texture only at the flush, so they are drawn now if a batch uses it as
// picture or mask. Otherwise the batching goes on undisturbed.
void Renderer::finishTexture(const Texture* texture) {
    const bool isUsed = std::any_of(m_batches.begin(), m_batches.end(), [=](const Batch& batch) {
        return batch.material.texture == texture || batch.material.mask == texture;
    });
    if (isUsed) {
        flush();
    }
}

// GL may give a deleted name out again, and bindTexture() would then skip a bind that is needed.
// Waiting quads are not drawn here; finishTexture() does that.
void Renderer::forgetTexture(uint32_t name) {
    std::replace(m_textures.begin(), m_textures.end(), name, kUnknown);
}

void Renderer::forgetProgram(uint32_t name) {
    // Comes first, since batches may still point to the program and drawing them can make it the
    // current one again.
    flush();
    m_program = m_program == name ? kUnknown : m_program;
}

// Resets the counters only; quads that still wait stay queued.
void Renderer::beginFrame() {
    m_drawCalls = 0;
    m_quadCount = 0;
    m_uploads = 0;
}

}  // namespace engine
