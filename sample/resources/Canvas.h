#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/Image.h"

struct Colour {
    float r, g, b;
};

Colour mix(Colour a, Colour b, float share);

// Pixels to paint on, transparent at first. Lengths are pixels from the upper left.
class Canvas {
public:
    Canvas(int width, int height);

    void blend(int x, int y, Colour colour, float alpha);
    // A rounded panel that goes from one colour at its top to another at its bottom.
    void panel(float inset, float radius, Colour top, Colour bottom, float alpha = 1);
    void polygon(const std::vector<engine::Point>& corners, Colour top, Colour bottom,
                 float alpha = 1);
    void text(const std::string& text, float size, int left, int top, int width, int height,
              Colour colour, float alpha = 1);

    engine::Image* image();

private:
    int m_width;
    int m_height;
    std::vector<uint8_t> m_pixels;
};
