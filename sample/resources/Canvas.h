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

// The colours that the made-up pictures share.
constexpr Colour kWhite{255, 255, 255};
constexpr Colour kInk{58, 42, 30};

// A part of a picture.
struct Cell {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
};

// How letters are filled from top to bottom, and the edge around them.
struct Lettering {
    Colour top = kWhite;
    Colour bottom = kWhite;
    Colour edge = kInk;
    int edgeWidth = 2;
    // By how many pixels they are thicker than the font has them.
    int weight = 0;
};

constexpr Lettering kGolden{{255, 246, 190}, {240, 152, 32}, {92, 34, 18}, 5, 2};

// The largest size at which the text stays inside the box with its words whole; 0 when it would be
// too small to read.
float fittingSize(const std::string& text, int width, int height, float largest);

// Pixels to paint on, transparent at first. Lengths are pixels from the upper left.
class Canvas {
public:
    Canvas(int width, int height);

    int width() const { return m_width; }
    int height() const { return m_height; }

    void blend(int x, int y, Colour colour, float alpha);
    // A rounded panel that goes from one colour at its top to another at its bottom.
    void panel(float inset, float radius, Colour top, Colour bottom, float alpha = 1);
    // Cuts round corners, with a line along them.
    void frame(float width, float radius, Colour colour);
    void polygon(const std::vector<engine::Point>& corners, Colour top, Colour bottom,
                 float alpha = 1);
    void text(const std::string& text, float size, int left, int top, int width, int height,
              Colour colour, float alpha = 1);
    // In the middle of the cell, readable on every ground.
    void letters(const std::string& text, float size, const Cell& cell, const Lettering& style);
    // Small words that begin there, with the middle of their line.
    void caption(const std::string& text, float size, int left, int middle);
    // Part of another picture in the middle of the cell, as large as fits.
    void picture(const engine::Image& picture, const Cell& part, const Cell& cell,
                 bool isMirrored = false);
    // Around all that is there, as if it were cut out of paper.
    void rim(int width, Colour colour);

    engine::Image* image();

private:
    // How much of a pixel a rounded panel covers.
    float panelAt(int x, int y, float inset, float radius) const;

    int m_width;
    int m_height;
    std::vector<uint8_t> m_pixels;
};
