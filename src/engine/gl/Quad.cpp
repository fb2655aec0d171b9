/*
 * Fills in the corners of quads and carries them from a node's space to their final places.
 * QuadBuffer keeps both forms in one vector; edit() and resize() void the placed half, and place()
 * works it out again when the revision differs.
 */
#include "engine/gl/Quad.h"

#include "engine/Geometry.h"
#include "engine/Matrix.h"

namespace engine {
namespace {

// The matrix is column-major with the shift in m[12] to m[14]. Its bottom row is left out, so it
// has to be affine. Doubling x and shifting by 10 takes 3 to 16.
void placeVertex(const Matrix& world, Vertex& vertex) {
    const float* m = world.m.data();
    const float x = vertex.x;
    const float y = vertex.y;
    const float z = vertex.z;
    vertex.x = m[0] * x + m[4] * y + m[8] * z + m[12];
    vertex.y = m[1] * x + m[5] * y + m[9] * z + m[13];
    vertex.z = m[2] * x + m[6] * y + m[10] * z + m[14];
}

}  // namespace

void QuadBuffer::resize(size_t count) {
    m_quads.resize(count * 2);
    // MatrixStack counts revisions from 1, so 0 matches none of them and makes the next place() do
    // its work.
    m_revision = 0;
}

std::span<Quad> QuadBuffer::edit() {
    // Take a new span for each round of changes: a write through an old one after place() goes
    // unnoticed.
    m_revision = 0;
    return {m_quads.data(), size()};
}

std::span<const Quad> QuadBuffer::place(const Matrix& world, uint64_t revision) {
    const size_t count = size();
    if (m_revision != revision) {
        m_revision = revision;
        for (size_t i = 0; i < count; ++i) {
            Quad& placed = m_quads[count + i] = m_quads[i];
            placeVertex(world, placed.topLeft);
            placeVertex(world, placed.bottomLeft);
            placeVertex(world, placed.topRight);
            placeVertex(world, placed.bottomRight);
        }
    }
    return {m_quads.data() + count, count};
}

void setPositions(Quad& quad, const Rect& rect) {
    quad.topLeft.x = quad.bottomLeft.x = rect.minX();
    quad.topRight.x = quad.bottomRight.x = rect.maxX();
    quad.bottomLeft.y = quad.bottomRight.y = rect.minY();
    quad.topLeft.y = quad.topRight.y = rect.maxY();
}

void setTexCoords(Quad& quad, float left, float top, float right, float bottom) {
    quad.topLeft.u = quad.bottomLeft.u = left;
    quad.topRight.u = quad.bottomRight.u = right;
    quad.topLeft.v = quad.topRight.v = top;
    quad.bottomLeft.v = quad.bottomRight.v = bottom;
}

void setColor(Quad& quad, const Color4& color) {
    quad.topLeft.color = quad.bottomLeft.color = color;
    quad.topRight.color = quad.bottomRight.color = color;
}

Color4 vertexColor(const Color3& color, uint8_t opacity, bool isPremultiplied) {
    const auto mixed = [&](uint8_t channel) {
        // At opacity 128 a channel of 200 becomes 200 * 128 / 255 = 100, rounded down.
        return isPremultiplied ? static_cast<uint8_t>(channel * opacity / 255) : channel;
    };
    return {mixed(color.r), mixed(color.g), mixed(color.b), opacity};
}

}  // namespace engine
