#pragma once

#include <string_view>

namespace engine {

// Lengths and places are points of the 320 x 480 design space, y up, unless a name says pixels.
struct Point {
    float x = 0;
    float y = 0;

    friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
    friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
    friend Point operator*(Point a, float factor) { return {a.x * factor, a.y * factor}; }
    friend Point operator/(Point a, float divisor) { return {a.x / divisor, a.y / divisor}; }
    Point operator-() const { return {-x, -y}; }
    Point& operator+=(Point other) { return *this = *this + other; }
    Point& operator-=(Point other) { return *this = *this - other; }
    friend bool operator==(const Point&, const Point&) = default;

    float length() const;
    float distance(Point other) const { return (*this - other).length(); }
};

struct Size {
    float width = 0;
    float height = 0;

    friend Size operator*(Size a, float factor) { return {a.width * factor, a.height * factor}; }
    friend Size operator/(Size a, float divisor) { return {a.width / divisor, a.height / divisor}; }
    friend bool operator==(const Size&, const Size&) = default;
};

struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    Rect() = default;
    Rect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}
    Rect(Point origin, Size size) : Rect(origin.x, origin.y, size.width, size.height) {}

    Point origin() const { return {x, y}; }
    Size size() const { return {width, height}; }
    Point center() const { return {midX(), midY()}; }
    float minX() const { return x; }
    float midX() const { return x + width / 2; }
    float maxX() const { return x + width; }
    float minY() const { return y; }
    float midY() const { return y + height / 2; }
    float maxY() const { return y + height; }

    // Edges belong to the rectangle, in both tests.
    bool contains(Point point) const;
    bool intersects(const Rect& other) const;
    // The common part; empty, at the nearest place, when there is none.
    Rect intersection(const Rect& other) const;

    friend bool operator==(const Rect&, const Rect&) = default;
};

// x' = a x + c y + tx, y' = b x + d y + ty.
struct AffineTransform {
    float a = 1;
    float b = 0;
    float c = 0;
    float d = 1;
    float tx = 0;
    float ty = 0;

    Point apply(Point point) const;
    // The upright rectangle around the transformed one.
    Rect apply(const Rect& rect) const;
    // This transform first, then the other.
    AffineTransform then(const AffineTransform& other) const;
    // What is flattened to a line has no way back: every point then comes to lie far away.
    AffineTransform inverted() const;
};

// Texts of the form "{1.5,-2}"; anything else gives (0, 0).
Point pointFromText(std::string_view text);
Size sizeFromText(std::string_view text);

}  // namespace engine
