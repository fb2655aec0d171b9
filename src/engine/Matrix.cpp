/*
 * Builds transforms for OpenGL, combines them and applies them to points. The element at a row and
 * column is m[column * 4 + row], so each group of four numbers in the initializers is a column,
 * and a translation sits in elements 12 to 14. Vectors stand to the right of the matrix.
 */
#include "engine/Matrix.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

// A vector of length 0 comes back unchanged instead of being divided by zero.
Vector3 normalized(const Vector3& v) {
    const float length = std::hypot(v.x, v.y, v.z);
    return length > 0 ? Vector3{v.x / length, v.y / length, v.z / length} : v;
}

Vector3 cross(const Vector3& a, const Vector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

}  // namespace

Matrix Matrix::translation(float x, float y, float z) {
    return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, 1}};
}

Matrix Matrix::scaling(float x, float y, float z) {
    return {{x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1}};
}

Matrix Matrix::rotationX(float angle) {
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    return {{1, 0, 0, 0, 0, c, s, 0, 0, -s, c, 0, 0, 0, 0, 1}};
}

Matrix Matrix::rotationY(float angle) {
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    return {{c, 0, -s, 0, 0, 1, 0, 0, s, 0, c, 0, 0, 0, 0, 1}};
}

// A positive angle turns the x axis towards the y axis: a quarter turn takes (1, 0, 0) to (0, 1,
// 0).
Matrix Matrix::rotationZ(float angle) {
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    return {{c, s, 0, 0, -s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
}

// Maps the box to -1..1 on each axis: with left 0 and right 480, x = 480 gives 2 - 1 = 1. Opposite
// sides must differ, or it divides by zero.
Matrix Matrix::orthographic(float left, float right, float bottom, float top, float near,
                            float far) {
    return {{2 / (right - left), 0, 0, 0,                                         //
             0, 2 / (top - bottom), 0, 0,                                         //
             0, 0, -2 / (far - near), 0,                                          //
             -(right + left) / (right - left), -(top + bottom) / (top - bottom),  //
             -(far + near) / (far - near), 1}};
}

Matrix Matrix::perspective(float fieldOfView, float aspect, float near, float far) {
    // Dividing by 360 instead of 180 halves the angle as well: 90 degrees become pi / 4, and f is
    // 1.
    const float f = 1 / std::tan(fieldOfView * std::numbers::pi_v<float> / 360);
    // The -1 puts -z into w. With near 1 and far 3, z = -1 and z = -3 end at -1 and 1 after the
    // division by w.
    return {{f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / (near - far), -1, 0, 0,
             2 * far * near / (near - far), 0}};
}

// The up vector must not lie along the line of sight: the cross product would be zero and leave no
// side or top axis.
Matrix Matrix::lookAt(const Vector3& eye, const Vector3& center, const Vector3& up) {
    const Vector3 forward = normalized({center.x - eye.x, center.y - eye.y, center.z - eye.z});
    const Vector3 side = normalized(cross(forward, up));
    const Vector3 top = cross(side, forward);
    const Matrix turn{{side.x, top.x, -forward.x, 0, side.y, top.y, -forward.y, 0, side.z, top.z,
                       -forward.z, 0, 0, 0, 0, 1}};
    // Works from the right: the eye moves to the origin, then the world turns until forward is -z.
    return turn * translation(-eye.x, -eye.y, -eye.z);
}

// The order matters: translation(10, 0, 0) * scaling(2, 2, 2) takes x = 1 to 12, the other way
// round to 22.
Matrix operator*(const Matrix& a, const Matrix& b) {
    Matrix product;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            for (int k = 0; k < 4; ++k) {
                sum += a.m[k * 4 + row] * b.m[column * 4 + k];
            }
            product.m[column * 4 + row] = sum;
        }
    }
    return product;
}

std::array<float, 4> Matrix::apply(const std::array<float, 4>& v) const {
    std::array<float, 4> result;
    for (int row = 0; row < 4; ++row) {
        result[row] = m[row] * v[0] + m[4 + row] * v[1] + m[8 + row] * v[2] + m[12 + row] * v[3];
    }
    return result;
}

// The point gets w = 1, so translation counts. The resulting w is dropped without dividing, so a
// perspective matrix needs the four-component form.
Vector3 Matrix::apply(const Vector3& point) const {
    const auto [x, y, z, w] = apply(std::array{point.x, point.y, point.z, 1.0f});
    return {x, y, z};
}

}  // namespace engine
