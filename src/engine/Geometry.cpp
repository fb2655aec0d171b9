/*
 * Does the arithmetic of points, rectangles and affine transforms and reads points and sizes from
 * text. The functions keep no state; the small readers cut what they have used off the front of
 * the view they are given, so that they can be chained.
 */
#include "engine/Geometry.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

// Spaces on both sides are skipped; min() turns the npos of a text without other characters into
// its length. from_chars also accepts "inf" and "nan", so finiteness is tested apart.
bool readNumber(std::string_view& text, float& number) {
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    text.remove_prefix(end - text.data());
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    return error == std::errc() && std::isfinite(number);
}

bool readCharacter(std::string_view& text, char character) {
    if (!text.starts_with(character)) {
        return false;
    }
    text.remove_prefix(1);
    return true;
}

}  // namespace

float Point::length() const {
    return std::hypot(x, y);
}

bool Rect::contains(Point point) const {
    return point.x >= minX() && point.x <= maxX() && point.y >= minY() && point.y <= maxY();
}

bool Rect::intersects(const Rect& other) const {
    return minX() <= other.maxX() && other.minX() <= maxX() && minY() <= other.maxY() &&
           other.minY() <= maxY();
}

// Spans of 0 to 10 and 15 to 20 give left = 15 and a width of max(10 - 15, 0) = 0.
Rect Rect::intersection(const Rect& other) const {
    const float left = std::max(minX(), other.minX());
    const float bottom = std::max(minY(), other.minY());
    return {left, bottom, std::max(std::min(maxX(), other.maxX()) - left, 0.0f),
            std::max(std::min(maxY(), other.maxY()) - bottom, 0.0f)};
}

Point AffineTransform::apply(Point point) const {
    return {a * point.x + c * point.y + tx, b * point.x + d * point.y + ty};
}

Rect AffineTransform::apply(const Rect& rect) const {
    // A turn can bring any corner outermost, so all four are compared.
    const Point corners[] = {apply({rect.minX(), rect.minY()}), apply({rect.maxX(), rect.minY()}),
                             apply({rect.minX(), rect.maxY()}), apply({rect.maxX(), rect.maxY()})};
    const auto [left, right] =
        std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [bottom, top] =
        std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, bottom, right - left, top - bottom};
}

// The order matters: doubling and then moving by 5 gives 2x + 5; the other way round it is 2x +
// 10.
AffineTransform AffineTransform::then(const AffineTransform& other) const {
    return {other.a * a + other.c * b,
            other.b * a + other.d * b,
            other.a * c + other.c * d,
            other.b * c + other.d * d,
            other.a * tx + other.c * ty + other.tx,
            other.b * tx + other.d * ty + other.ty};
}

AffineTransform AffineTransform::inverted() const {
    const float determinant = a * d - b * c;
    if (determinant == 0) {
        // What is flat holds no point: all lie far beside it.
        constexpr float kFarOff = 1e9f;
        return {0, 0, 0, 0, kFarOff, kFarOff};
    }
    const float factor = 1 / determinant;
    return {factor * d,
            -factor * b,
            -factor * c,
            factor * a,
            factor * (c * ty - d * tx),
            factor * (b * tx - a * ty)};
}

Point pointFromText(std::string_view text) {
    Point point;
    // A failure can come after x is filled in, as in "{3,a}", so the point counts only if the
    // whole text fits.
    const bool isWhole = readCharacter(text, '{') && readNumber(text, point.x) &&
                         readCharacter(text, ',') && readNumber(text, point.y) &&
                         readCharacter(text, '}') && text.empty();
    return isWhole ? point : Point();
}

Size sizeFromText(std::string_view text) {
    const Point point = pointFromText(text);
    return {point.x, point.y};
}

}  // namespace engine
