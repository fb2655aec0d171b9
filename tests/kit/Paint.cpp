/*
 * Computes pictures pixel by pixel and enters them into the texture cache under a name. The coin,
 * the frame and the plain colour are brushes for the general paint(), while characters are copied
 * from drawn text. Names entered are remembered, and a test listener removes them from the cache
 * when the test ends.
 */
#include "tests/kit/Paint.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "engine/Font.h"
#include "engine/Image.h"
#include "engine/TextureCache.h"
#include "framework/core/Utf8.h"

using engine::Color4;
using engine::Point;

namespace {

uint8_t channel(float value) {
    return static_cast<uint8_t>(std::clamp(value, 0.0f, 255.0f));
}

std::set<std::string> g_painted;

// The next test may look for files of these names.
class Cleaner : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        // The exchange takes the names and leaves the set empty for the next test.
        for (const std::string& name : std::exchange(g_painted, {})) {
            engine::TextureCache::instance().remove(name);
        }
    }
};

// Its initializer registers the listener before main runs; GoogleTest owns it from then on and
// deletes it.
const bool g_isCleaned = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new Cleaner);
    return true;
}();

void enter(const std::string& name, int width, int height, std::vector<uint8_t> pixels) {
    g_painted.insert(name);
    const engine::Ref<engine::Image> image =
        engine::Image::createFromPixels(width, height, std::move(pixels));
    // Lets a test paint the same name twice and get the later picture.
    engine::TextureCache::instance().remove(name);
    engine::TextureCache::instance().add(image, name);
}

}  // namespace

void paint(const std::string& name, int width, int height, const Brush& brush) {
    std::vector<uint8_t> pixels;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // The brush is asked at the middle of each pixel: a width of 4 gives x = 0.125, 0.375,
            // 0.625 and 0.875.
            const Color4 color = brush({(x + 0.5f) / width, (y + 0.5f) / height});
            pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
        }
    }
    enter(name, width, height, std::move(pixels));
}

void paint(const std::string& name, int width, int height, const Color4& color) {
    paint(name, width, height, [=](Point) { return color; });
}

void paintCoin(const std::string& name, int side) {
    paint(name, side, side, [=](Point place) {
        const float radius = place.distance({0.5f, 0.5f}) * 2;
        // The distance to the circle in pixels, as opacity, which smooths the outline: at side 100
        // and radius 0.99 it is 0.5, so alpha is 127.
        const float edge = std::clamp((1 - radius) * side / 2, 0.0f, 1.0f);
        // Brightest at the upper left, where it is 1.15, and darker with the distance from there.
        const float light = 1.15f - place.distance({0.3f, 0.3f}) * 0.7f;
        const float rim = radius > 0.8f ? 0.75f : 1;
        return Color4{channel(250 * light * rim), channel(200 * light * rim),
                      channel(70 * light * rim), channel(255 * edge)};
    });
}

void paintFrame(const std::string& name, int side) {
    paint(name, side, side, [=](Point place) {
        const Point fromMiddle{std::abs(place.x - 0.5f), std::abs(place.y - 0.5f)};
        // The distance to the edge of a square with round corners.
        const Point corner{std::max(fromMiddle.x - 0.25f, 0.0f),
                           std::max(fromMiddle.y - 0.25f, 0.0f)};
        // Pixels from the edge, negative outside, at most a quarter of the side. At side 100, a
        // place 0.48 right of the middle gives (0.25 - 0.23) * 100 = 2, which is rim. A side below
        // 20 leaves no room for the brown inside.
        const float inside = (0.25f - corner.length()) * side;
        const bool isRim = inside < 5;
        const float alpha = std::clamp(inside + 0.5f, 0.0f, 1.0f);
        return isRim ? Color4{230, 190, 110, channel(255 * alpha)} : Color4{90, 55, 30, 255};
    });
}

void paintCharacters(const std::string& name, int cellWidth, int cellHeight, int columns,
                     const std::string& characters) {
    // Rounded up, so that a last row that isn't full counts: 10 characters in 4 columns need 3
    // rows.
    const int rows = (static_cast<int>(utf8Length(characters)) + columns - 1) / columns;
    const int width = cellWidth * columns;
    std::vector<uint8_t> pixels(size_t{4} * width * cellHeight * rows);
    Utf8Stepper step(characters);
    for (int cell = 0; step.next(); ++cell) {
        engine::TextStyle style;
        style.size = cellHeight * 0.9f;
        style.width = static_cast<float>(cellWidth);
        style.height = static_cast<float>(cellHeight);
        style.alignment = engine::TextAlignment::Center;
        style.verticalAlignment = engine::VerticalTextAlignment::Center;
        const engine::TextPicture picture = engine::drawText(step.bytes(), style);
        for (int y = 0; y < picture.height; ++y) {
            for (int x = 0; x < picture.width; ++x) {
                // Cell 5 of 4 columns lies in row 1, column 1. With cells of 20 by 30, its pixel x
                // = 3, y = 2 is (30 + 2) * 80 + 20 + 3 = 2583. The drawn picture must not be
                // larger than its cell, or it would write beyond it.
                const size_t pixel = size_t(cell / columns * cellHeight + y) * width +
                                     cell % columns * cellWidth + x;
                const uint8_t shade = channel(255 - 110.0f * y / picture.height);
                const uint8_t colors[] = {255, shade, 60, picture.coverage[y * picture.width + x]};
                std::copy(std::begin(colors), std::end(colors), &pixels[pixel * 4]);
            }
        }
    }
    enter(name, width, cellHeight * rows, std::move(pixels));
}
