#pragma once

#include <iosfwd>
#include <map>
#include <string>
#include <vector>

#include "sample/resources/Canvas.h"

struct Shape {
    Colour top;
    Colour bottom;
    float alpha = 1;
    std::vector<engine::Point> corners;
};

// Colours that descriptions call by name; each "+" behind it makes one lighter, each "-" darker.
using Palette = std::map<std::string, Colour>;

// What follows "shape" or "curve" in a line.
Shape readShape(std::istream& line, bool isCurve, const Palette& palette = {});

Colour readColour(std::string text, const Palette& palette = {});

// "12,40"; false at the end of the line.
bool readPoint(std::istream& line, engine::Point& point);
