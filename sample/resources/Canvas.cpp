#include "sample/resources/Canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/Font.h"

Colour mix(Colour a, Colour b, float share) {
    return {a.r + (b.r - a.r) * share, a.g + (b.g - a.g) * share, a.b + (b.b - a.b) * share};
}

Canvas::Canvas(int width, int height)
    : m_width(width), m_height(height), m_pixels(size_t(width) * height * 4) {}

void Canvas::blend(int x, int y, Colour colour, float alpha) {
    if (x < 0 || y < 0 || x >= m_width || y >= m_height || alpha <= 0) {
        return;
    }
    uint8_t* const pixel = &m_pixels[(size_t(y) * m_width + x) * 4];
    const float below = pixel[3] / 255.0f;
    const float whole = alpha + below * (1 - alpha);
    const auto channel = [&](float above, uint8_t under) {
        return uint8_t((above * alpha + under * below * (1 - alpha)) / whole + 0.5f);
    };
    pixel[0] = channel(colour.r, pixel[0]);
    pixel[1] = channel(colour.g, pixel[1]);
    pixel[2] = channel(colour.b, pixel[2]);
    pixel[3] = uint8_t(whole * 255 + 0.5f);
}

void Canvas::panel(float inset, float radius, Colour top, Colour bottom, float alpha) {
    const float halfWidth = m_width / 2.0f - inset;
    const float halfHeight = m_height / 2.0f - inset;
    radius = std::min({radius, halfWidth, halfHeight});
    for (int y = 0; y < m_height; ++y) {
        const Colour colour = mix(top, bottom, (y + 0.5f) / m_height);
        for (int x = 0; x < m_width; ++x) {
            const float dx = std::abs(x + 0.5f - m_width / 2.0f) - (halfWidth - radius);
            const float dy = std::abs(y + 0.5f - m_height / 2.0f) - (halfHeight - radius);
            const float distance = std::hypot(std::max(dx, 0.0f), std::max(dy, 0.0f)) +
                                   std::min(std::max(dx, dy), 0.0f) - radius;
            blend(x, y, colour, alpha * std::clamp(0.5f - distance, 0.0f, 1.0f));
        }
    }
}

void Canvas::polygon(const std::vector<engine::Point>& corners, Colour top, Colour bottom,
                     float alpha) {
    constexpr int kLines = 4;  // in each row of pixels
    const auto [highest, lowest] =
        std::minmax_element(corners.begin(), corners.end(),
                            [](const auto& a, const auto& b) { return a.y < b.y; });
    if (corners.size() < 3) {
        return;
    }
    std::vector<float> coverage(m_width);
    std::vector<float> crossings;
    for (int y = std::max(0, int(highest->y)); y < std::min<float>(m_height, lowest->y); ++y) {
        std::fill(coverage.begin(), coverage.end(), 0.0f);
        for (int line = 0; line < kLines; ++line) {
            const float height = y + (line + 0.5f) / kLines;
            crossings.clear();
            for (size_t i = 0; i < corners.size(); ++i) {
                const engine::Point a = corners[i];
                const engine::Point b = corners[(i + 1) % corners.size()];
                if ((a.y <= height) != (b.y <= height)) {
                    crossings.push_back(a.x + (b.x - a.x) * (height - a.y) / (b.y - a.y));
                }
            }
            std::sort(crossings.begin(), crossings.end());
            for (size_t i = 0; i + 1 < crossings.size(); i += 2) {
                const float left = std::max(crossings[i], 0.0f);
                const float right = std::min<float>(crossings[i + 1], m_width);
                for (int x = int(left); x < right; ++x) {
                    coverage[x] += (std::min(right, x + 1.0f) - std::max<float>(left, x)) / kLines;
                }
            }
        }
        const float share = (y - highest->y) / std::max(lowest->y - highest->y, 1.0f);
        const Colour colour = mix(top, bottom, std::clamp(share, 0.0f, 1.0f));
        for (int x = 0; x < m_width; ++x) {
            blend(x, y, colour, alpha * std::min(coverage[x], 1.0f));
        }
    }
}

void Canvas::text(const std::string& text, float size, int left, int top, int width, int height,
                  Colour colour, float alpha) {
    const engine::TextPicture picture =
        engine::drawText(text, {.face = "",
                                .size = size,
                                .width = float(width),
                                .height = float(height),
                                .alignment = engine::TextAlignment::Center,
                                .verticalAlignment = engine::VerticalTextAlignment::Center});
    for (int y = 0; y < std::min(picture.height, height); ++y) {
        for (int x = 0; x < std::min(picture.width, width); ++x) {
            const uint8_t coverage = picture.coverage[size_t(y) * picture.width + x];
            blend(left + x, top + y, colour, alpha * coverage / 255.0f);
        }
    }
}

engine::Image* Canvas::image() {
    return engine::Image::createFromPixels(m_width, m_height, std::move(m_pixels));
}
