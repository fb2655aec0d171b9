#include "sample/resources/Drawing.h"

#include <fstream>
#include <sstream>

#include "sample/resources/Canvas.h"

using engine::Point;

namespace {

struct Paint {
    Colour top;
    Colour bottom;
    float alpha;
};

Colour readColour(const std::string& text) {
    const unsigned long value = std::stoul(text, nullptr, 16);
    return {float(value >> 16 & 255), float(value >> 8 & 255), float(value & 255)};
}

Paint readPaint(const std::string& text) {
    const size_t alpha = text.find('@');
    const size_t second = text.find('>');
    const Colour top = readColour(text.substr(0, 6));
    return {top, second == std::string::npos ? top : readColour(text.substr(second + 1, 6)),
            alpha == std::string::npos ? 1 : std::stof(text.substr(alpha + 1))};
}

bool readPoint(std::istream& line, Point& point) {
    char comma;
    return static_cast<bool>(line >> point.x >> comma >> point.y);
}

// A closed line without corners through all points.
std::vector<Point> smooth(const std::vector<Point>& points) {
    constexpr int kSteps = 12;
    std::vector<Point> line;
    const size_t count = points.size();
    for (size_t i = 0; i < count; ++i) {
        const Point a = points[(i + count - 1) % count];
        const Point b = points[i];
        const Point c = points[(i + 1) % count];
        const Point d = points[(i + 2) % count];
        for (int step = 0; step < kSteps; ++step) {
            const float t = float(step) / kSteps;
            const auto at = [t](float a, float b, float c, float d) {
                return b + t / 2 *
                               (c - a + t * (2 * a - 5 * b + 4 * c - d +
                                             t * (3 * (b - c) + d - a)));
            };
            line.emplace_back(at(a.x, b.x, c.x, d.x), at(a.y, b.y, c.y, d.y));
        }
    }
    return line;
}

}  // namespace

engine::Image* drawPicture(const std::filesystem::path& description) {
    std::ifstream file(description);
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
            std::string colours;
            line >> colours;
            const Paint paint = readPaint(colours);
            std::vector<Point> points;
            for (Point point; readPoint(line, point);) {
                points.push_back(point);
            }
            canvas.polygon(word == "curve" ? smooth(points) : points, paint.top, paint.bottom,
                           paint.alpha);
        } else if (word == "text") {
            std::string colour;
            float size = 0;
            Point at;
            Point box;
            line >> colour >> size;
            readPoint(line, at);
            readPoint(line, box);
            std::getline(line >> std::ws, word);
            const Paint paint = readPaint(colour);
            canvas.text(word, size, int(at.x), int(at.y), int(box.x), int(box.y), paint.top,
                        paint.alpha);
        }
    }
    return canvas.image();
}
