#pragma once

#include <array>

#include "engine/Geometry.h"

namespace engine {

struct Vector3 {
    float x = 0;
    float y = 0;
    float z = 0;
};

// 4 x 4, column after column, as OpenGL takes it. Angles are radians.
struct Matrix {
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix translation(float x, float y, float z);
    static Matrix scaling(float x, float y, float z);
    static Matrix rotationX(float angle);
    static Matrix rotationY(float angle);
    static Matrix rotationZ(float angle);
    static Matrix orthographic(float left, float right, float bottom, float top, float near,
                               float far);
    // The vertical field of view is in degrees.
    static Matrix perspective(float fieldOfView, float aspect, float near, float far);
    static Matrix lookAt(const Vector3& eye, const Vector3& center, const Vector3& up);

    // The right one works first.
    friend Matrix operator*(const Matrix& a, const Matrix& b);
    friend bool operator==(const Matrix&, const Matrix&) = default;

    std::array<float, 4> apply(const std::array<float, 4>& vector) const;
    Vector3 apply(const Vector3& point) const;
    const float* data() const { return m.data(); }
};

}  // namespace engine
