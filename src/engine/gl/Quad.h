#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/Color.h"

namespace engine {

struct Matrix;
struct Rect;

// As the graphics processor reads them.
struct Vertex {
    float x = 0;
    float y = 0;
    float z = 0;
    Color4 color;
    float u = 0;
    float v = 0;
};
static_assert(sizeof(Vertex) == 24);

struct Quad {
    Vertex topLeft;
    Vertex bottomLeft;
    Vertex topRight;
    Vertex bottomRight;
};

void setPositions(Quad& quad, const Rect& rect);
// Fractions of the texture, v down.
void setTexCoords(Quad& quad, float left, float top, float right, float bottom);
void setColor(Quad& quad, const Color4& color);
// What a node's colour and opacity are in its vertices.
Color4 vertexColor(const Color3& color, uint8_t opacity, bool isPremultiplied);

// The quads of a node in its own space, and their places on the screen, which are worked out only
// after a change.
class QuadBuffer {
public:
    explicit QuadBuffer(size_t count = 0) { resize(count); }

    size_t size() const { return m_quads.size() / 2; }
    void resize(size_t count);
    const Quad& operator[](size_t index) const { return m_quads[index]; }
    // The quads, to be changed.
    std::span<Quad> edit();

    std::span<const Quad> place(const Matrix& world, uint64_t revision);

private:
    std::vector<Quad> m_quads;  // the node's own, then the placed ones
    uint64_t m_revision = 0;
};

}  // namespace engine
