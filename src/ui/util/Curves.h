#pragma once

// A cubic curve from a to d, drawn towards b and c, at a moment from 0 to 1.
constexpr float bezier(float t, float a, float b, float c, float d) {
    const float rest = 1 - t;
    return rest * rest * rest * a + 3 * t * rest * rest * b + 3 * t * t * rest * c + t * t * t * d;
}
