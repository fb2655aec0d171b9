/*
 * Reads colours and outlines from text. readShape takes the colours as one word, hands each to
 * readColour, then collects points until readPoint fails, and rounds the outline if it is a curve.
 */
#include "sample/resources/Shape.h"

#include <algorithm>
#include <istream>

using engine::Point;

namespace {

// A closed line without corners through all points.
std::vector<Point> smooth(const std::vector<Point>& points) {
    constexpr int kSteps = 12;
    std::vector<Point> line;
    const size_t count = points.size();
    for (size_t i = 0; i < count; ++i) {
        // A Catmull-Rom curve from b to c, with a and d as neighbours. Indices wrap to close the
        // line, and adding count keeps i - 1 from falling below zero. Each point yields 12, the
        // first being the point itself.
        const Point a = points[(i + count - 1) % count];
        const Point b = points[i];
        const Point c = points[(i + 1) % count];
        const Point d = points[(i + 2) % count];
        for (int step = 0; step < kSteps; ++step) {
            const float t = float(step) / kSteps;
            const auto at = [t](float a, float b, float c, float d) {
                return b +
                       t / 2 *
                           (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
            };
            line.emplace_back(at(a.x, b.x, c.x, d.x), at(a.y, b.y, c.y, d.y));
        }
    }
    return line;
}

}  // namespace

bool readPoint(std::istream& line, Point& point) {
    char comma;
    return static_cast<bool>(line >> point.x >> comma >> point.y);
}

Colour readColour(std::string text, const Palette& palette) {
    constexpr float kStep = 0.3f;
    Colour colour{};
    const size_t end = text.find_last_not_of("+-") + 1;
    const std::string steps = text.substr(end);
    text.resize(end);
    if (const auto named = palette.find(text); named != palette.end()) {
        colour = named->second;
    } else {
        // A name that the palette lacks is read as hexadecimal too; stoul throws if it doesn't
        // begin with such a digit.
        const unsigned long value = std::stoul(text, nullptr, 16);
        colour = {float(value >> 16 & 255), float(value >> 8 & 255), float(value & 255)};
    }
    for (const char step : steps) {
        colour = mix(colour, step == '+' ? kWhite : kInk, kStep);
    }
    return colour;
}

Shape readShape(std::istream& line, bool isCurve, const Palette& palette) {
    std::string colours;
    line >> colours;
    const size_t at = std::min(colours.find('@'), colours.size());
    const size_t second = std::min(colours.find('>'), at);
    Shape shape{.top = readColour(colours.substr(0, second), palette)};
    shape.bottom =
        second == at ? shape.top : readColour(colours.substr(second + 1, at - second - 1), palette);
    shape.alpha = at == colours.size() ? 1 : std::stof(colours.substr(at + 1));
    for (Point point; readPoint(line, point);) {
        shape.corners.push_back(point);
    }
    if (isCurve) {
        shape.corners = smooth(shape.corners);
    }
    return shape;
}
