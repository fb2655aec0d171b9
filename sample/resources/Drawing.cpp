/*
 * Reads a description line by line; the first word chooses what to do and the rest are its
 * arguments. The lines paint on one canvas in their order, so later ones lie on top. "size"
 * belongs at the start: before it the canvas has no pixels and all paint is clipped away. Lines
 * with an unknown first word are passed over.
 */
#include "sample/resources/Drawing.h"

#include <cmath>
#include <numbers>
#include <sstream>

using engine::Point;

namespace {

// Place first, then size; fractions are cut off.
Cell readCell(std::istream& line) {
    Point at;
    Point size;
    readPoint(line, at);
    readPoint(line, size);
    return {int(at.x), int(at.y), int(size.x), int(size.y)};
}

// Goes round from the lower right corner by way of the lower left, since y grows downwards, with 8
// points to each quarter circle. Dividing by 7 puts a point on both ends of an arc: points 7 and 8
// are both at 90 degrees, one at each end of the bottom side, and the polygon joins them.
std::vector<Point> roundedPanel(float radius, const Cell& box) {
    constexpr int kSteps = 8;
    std::vector<Point> corners;
    for (int i = 0; i < 4 * kSteps; ++i) {
        const int corner = i / kSteps;
        const float angle =
            std::numbers::pi_v<float> / 2 *
            (static_cast<float>(corner) + static_cast<float>(i % kSteps) / (kSteps - 1));
        const bool isEast = corner == 0 || corner == 3;
        const bool isSouth = corner < 2;
        corners.emplace_back(
            (isEast ? box.x + box.width - radius : box.x + radius) + radius * std::cos(angle),
            (isSouth ? box.y + box.height - radius : box.y + radius) + radius * std::sin(angle));
    }
    return corners;
}

// Takes the line's remainder with its inner spaces, so everything else must have been read before.
std::string restOf(std::istream& line) {
    std::string text;
    std::getline(line >> std::ws, text);
    return text;
}

}  // namespace

engine::Image* drawPicture(const std::string& description, const People& people,
                           const SignSheet& signs) {
    std::istringstream file(description);
    Canvas canvas(0, 0);
    for (std::string text; std::getline(file, text);) {
        std::istringstream line(text);
        std::string word;
        line >> word;
        if (word == "size") {
            int width = 0;
            int height = 0;
            line >> width >> height;
            canvas = Canvas(width, height);
        } else if (word == "shape" || word == "curve") {
            const Shape shape = readShape(line, word == "curve");
            canvas.polygon(shape.corners, shape.top, shape.bottom, shape.alpha);
        } else if (word == "panel") {
            std::string colours;
            float radius = 0;
            line >> colours >> radius;
            // The colours are a single word, read through a stream of their own; only colours and
            // alpha of the resulting shape are used, and the corners come from roundedPanel().
            std::istringstream colour(colours);
            const Shape paint = readShape(colour, false);
            canvas.polygon(roundedPanel(radius, readCell(line)), paint.top, paint.bottom,
                           paint.alpha);
        } else if (word == "text") {
            std::string colour;
            float size = 0;
            line >> colour >> size;
            // Read in a statement of its own: box and text come from the same stream, and the
            // order in which arguments are evaluated is not fixed.
            const Cell box = readCell(line);
            // An alpha may follow the colour, as in "@0.5". Without the sign find() gives npos, so
            // substr() keeps the whole word and the text is opaque.
            const size_t alpha = colour.find('@');
            canvas.text(restOf(line), size, box.x, box.y, box.width, box.height,
                        readColour(colour.substr(0, alpha)),
                        alpha == std::string::npos ? 1 : std::stof(colour.substr(alpha + 1)));
        } else if (word == "letters") {
            float size = 0;
            line >> size;
            const Cell box = readCell(line);
            canvas.letters(restOf(line), size, box, kGolden);
        } else if (word == "caption") {
            float size = 0;
            Point place;
            line >> size;
            readPoint(line, place);
            canvas.caption(restOf(line), size, int(place.x), int(place.y));
        } else if (word == "sign") {
            line >> word;
            signs.draw(canvas, word, readCell(line));
        } else if (word == "person") {
            int number = 0;
            float scale = 0;
            Point soles;
            line >> number >> scale;
            readPoint(line, soles);
            people.place(canvas, number, scale, soles);
        }
    }
    return canvas.image();
}
