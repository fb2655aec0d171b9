/*
 * Paints into a buffer of four bytes a pixel, red, green, blue and alpha, row by row from the top.
 * The drawing methods work out how much of a pixel they cover and hand that as alpha to blend(),
 * which clips at the borders and mixes with what is there, so later calls lie over earlier ones.
 * frame() and rim() work on what has been painted so far and belong after it. image() gives the
 * buffer away and has to be the last call.
 */
#include "sample/resources/Canvas.h"

#include <algorithm>
#include <cmath>

#include "engine/Font.h"

namespace {

engine::TextPicture drawn(const std::string& text, float size, int width, int height) {
    return engine::drawText(text, {.face = "",
                                   .size = size,
                                   .width = float(width),
                                   .height = float(height),
                                   .alignment = engine::TextAlignment::Center,
                                   .verticalAlignment = engine::VerticalTextAlignment::Center});
}

// Where the letters are.
Cell inked(const engine::TextPicture& picture) {
    // Starts as a box turned inside out, which the first covered pixel puts right. Right and
    // bottom lie one past the last covered pixel: letters in columns 3 to 7 give left 3, right 8
    // and width 5. Without any coverage the differences are negative and become 0.
    int left = picture.width;
    int top = picture.height;
    int right = 0;
    int bottom = 0;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (picture.coverage[size_t(y) * picture.width + x]) {
                left = std::min(left, x);
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = y + 1;
            }
        }
    }
    return {left, top, std::max(right - left, 0), std::max(bottom - top, 0)};
}

// May begin left of or above zero; letters() clips it.
Cell grown(const Cell& cell, int reach) {
    return {cell.x - reach, cell.y - reach, cell.width + 2 * reach, cell.height + 2 * reach};
}

}  // namespace

// A share of 0 gives the first colour and 1 the second. It is not clamped here, so callers keep it
// in that range.
Colour mix(Colour a, Colour b, float share) {
    return {a.r + (b.r - a.r) * share, a.g + (b.g - a.g) * share, a.b + (b.b - a.b) * share};
}

float fittingSize(const std::string& text, int width, int height, float largest) {
    std::string words = text;
    // With each space made a line break, the measured width is that of the longest word. If that
    // fits, no word has to be broken.
    std::replace(words.begin(), words.end(), ' ', '\n');
    // Goes down in steps of one from the largest size, so the first size that passes both tests is
    // the answer. The height is measured with lines wrapped at the box's width. A largest size
    // below 9 gives 0 at once.
    for (float size = largest; size >= 9; size -= 1) {
        const engine::TextStyle style{.face = "", .size = size, .width = float(width)};
        if (engine::measureText(text, style).height <= height &&
            engine::measureText(words, {.face = "", .size = size}).width <= width) {
            return size;
        }
    }
    return 0;
}

// The cast comes first so that the product is computed as size_t and not as int.
Canvas::Canvas(int width, int height)
    : m_width(width), m_height(height), m_pixels(size_t(width) * height * 4) {}

// Lays a colour over a pixel whose colour is stored without its alpha multiplied in. Points
// outside are ignored, so callers may paint past the borders.
void Canvas::blend(int x, int y, Colour colour, float alpha) {
    if (x < 0 || y < 0 || x >= m_width || y >= m_height || alpha <= 0) {
        return;
    }
    uint8_t* const pixel = &m_pixels[(size_t(y) * m_width + x) * 4];
    if (alpha >= 1) {
        pixel[0] = uint8_t(colour.r + 0.5f);
        pixel[1] = uint8_t(colour.g + 0.5f);
        pixel[2] = uint8_t(colour.b + 0.5f);
        pixel[3] = 255;
        return;
    }
    const float below = pixel[3] / 255.0f;
    // Cannot be 0, since alpha is above 0 here. Half white over opaque black gives 255 * 0.5 +
    // 0.5, cut to 128. Over an empty pixel the division by 0.5 restores the full 255, and only the
    // alpha becomes 128.
    const float whole = alpha + below * (1 - alpha);
    const auto channel = [&](float above, uint8_t under) {
        return uint8_t((above * alpha + under * below * (1 - alpha)) / whole + 0.5f);
    };
    pixel[0] = channel(colour.r, pixel[0]);
    pixel[1] = channel(colour.g, pixel[1]);
    pixel[2] = channel(colour.b, pixel[2]);
    pixel[3] = uint8_t(whole * 255 + 0.5f);
}

// The distance from the centre folds all four corners into one. dx and dy tell how far the pixel's
// middle lies beyond the centre of the corner's circle; only where both are positive does the arc
// count, elsewhere the nearer straight side does. On a canvas 100 wide and high with radius 10 and
// no inset, pixel (0, 50) has dx 9.5 and is fully covered, while (0, 0) is 13.4 away and gets 0.
float Canvas::panelAt(int x, int y, float inset, float radius) const {
    const float halfWidth = m_width / 2.0f - inset;
    const float halfHeight = m_height / 2.0f - inset;
    radius = std::min({radius, halfWidth, halfHeight});
    const float dx = std::abs(x + 0.5f - m_width / 2.0f) - (halfWidth - radius);
    const float dy = std::abs(y + 0.5f - m_height / 2.0f) - (halfHeight - radius);
    const float distance = dx > 0 && dy > 0 ? std::hypot(dx, dy) : std::max(dx, dy);
    return std::clamp(radius + 0.5f - distance, 0.0f, 1.0f);
}

void Canvas::panel(float inset, float radius, Colour top, Colour bottom, float alpha) {
    // Only near its sides is it worth while to look closely.
    const int border = int(inset + std::max(radius, 1.0f)) + 1;
    for (int y = 0; y < m_height; ++y) {
        // Taken at the middle of the row, over the height of the whole canvas and not of the inset
        // panel.
        const Colour colour = mix(top, bottom, (y + 0.5f) / m_height);
        const bool isInside = y >= border && y < m_height - border;
        for (int x = 0; x < m_width; ++x) {
            const bool isPlain = isInside && x >= border && x < m_width - border;
            blend(x, y, colour, isPlain ? alpha : alpha * panelAt(x, y, inset, radius));
        }
    }
}

void Canvas::frame(float width, float radius, Colour colour) {
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            // The line is all that lies outside the inner panel. The inner radius is smaller by
            // the line's width, so both arcs have the same centre and the line stays equally thick
            // around the corner.
            blend(x, y, colour, 1 - panelAt(x, y, width, radius - width));
            uint8_t& alpha = m_pixels[(size_t(y) * m_width + x) * 4 + 3];
            // Cutting comes after the line is blended; the other way round the line would fill the
            // corners again.
            alpha = uint8_t(alpha * panelAt(x, y, 0, radius));
        }
    }
}

// Fills by crossings: on each line the sorted crossings are taken in pairs, and what lies between
// the two of a pair is inside. Where the outline overlaps itself twice, a hole stays.
void Canvas::polygon(const std::vector<engine::Point>& corners, Colour top, Colour bottom,
                     float alpha) {
    constexpr int kLines = 4;  // in each row of pixels
    if (corners.size() < 3) {
        return;
    }
    const auto [highest, lowest] =
        std::ranges::minmax_element(corners, {}, [](const auto& point) { return point.y; });
    const auto [first, last] =
        std::ranges::minmax_element(corners, {}, [](const auto& point) { return point.x; });
    // No crossing lies outside the outermost corners, so only these columns need clearing and
    // blending.
    const int west = std::clamp(int(first->x), 0, m_width);
    const int east = std::clamp(int(last->x) + 1, 0, m_width);
    std::vector<float> coverage(m_width + 1);
    std::vector<float> crossings;
    for (int y = std::max(0, int(highest->y)); y < std::min<float>(m_height, lowest->y); ++y) {
        std::fill(coverage.begin() + west, coverage.begin() + east, 0.0f);
        for (int line = 0; line < kLines; ++line) {
            // The lines of row y lie at y + 0.125, 0.375, 0.625 and 0.875. Upper and lower edges
            // are smoothed in these quarters, the sides by exact widths.
            const float height = y + (line + 0.5f) / kLines;
            crossings.clear();
            for (size_t i = 0; i < corners.size(); ++i) {
                const engine::Point a = corners[i];
                const engine::Point b = corners[(i + 1) % corners.size()];
                // Only one end counts a point on the line as its own, so a corner that lies
                // exactly on it is not counted twice where the outline passes through. The
                // crossings thus stay even in number, and a level edge is never taken, which keeps
                // the divisor from being 0.
                if ((a.y <= height) != (b.y <= height)) {
                    crossings.push_back(a.x + (b.x - a.x) * (height - a.y) / (b.y - a.y));
                }
            }
            std::sort(crossings.begin(), crossings.end());
            for (size_t i = 0; i + 1 < crossings.size(); i += 2) {
                const float left = std::max(crossings[i], 0.0f);
                const float right = std::min<float>(crossings[i + 1], m_width);
                for (int x = int(left); x < right; ++x) {
                    // A span from 2.25 to 4.5 adds 0.75, 1 and 0.5 of a quarter to pixels 2, 3 and
                    // 4.
                    coverage[x] += (std::min(right, x + 1.0f) - std::max<float>(left, x)) / kLines;
                }
            }
        }
        // The lower bound of 1 keeps a flat shape from dividing by 0. The first row may begin
        // above the highest corner, hence the clamp below.
        const float share = (y - highest->y) / std::max(lowest->y - highest->y, 1.0f);
        const Colour colour = mix(top, bottom, std::clamp(share, 0.0f, 1.0f));
        for (int x = west; x < east; ++x) {
            blend(x, y, colour, alpha * std::min(coverage[x], 1.0f));
        }
    }
}

void Canvas::text(const std::string& text, float size, int left, int top, int width, int height,
                  Colour colour, float alpha) {
    const engine::TextPicture picture = drawn(text, size, width, height);
    // The drawn text may differ in size from the box; the smaller of both keeps the paint inside
    // the box and the reading inside the coverage.
    for (int y = 0; y < std::min(picture.height, height); ++y) {
        for (int x = 0; x < std::min(picture.width, width); ++x) {
            const uint8_t coverage = picture.coverage[size_t(y) * picture.width + x];
            blend(left + x, top + y, colour, alpha * coverage / 255.0f);
        }
    }
}

// Thickens the font's letters: a pixel takes the strongest coverage found within a disc around it,
// a small disc for the letter and a larger one for the edge.
void Canvas::letters(const std::string& text, float size, const Cell& cell,
                     const Lettering& style) {
    const engine::TextPicture picture = drawn(text, size, cell.width, cell.height);
    // Squared distances are compared, so no root is needed. Weight 0 gives 1 and leaves only the
    // pixel itself; weight 2 gives 5, which takes in (2, 0) but not (2, 1).
    const int thick = style.weight * style.weight + 1;
    const int reach = style.weight + style.edgeWidth;
    const float middle = picture.height / 2.0f;
    // Each pixel costs a search of (2 * reach + 1) squared, 225 with kGolden, so only the
    // surroundings of the letters are visited.
    const Cell box = grown(inked(picture), reach);
    for (int y = std::max(box.y, 0); y < std::min(box.y + box.height, cell.height); ++y) {
        // The colours run over one font size around the middle, not over the cell: with size 40
        // and middle 50, from row 30 to row 70.
        const float share = std::clamp((y - middle) / size + 0.5f, 0.0f, 1.0f);
        for (int x = std::max(box.x, 0); x < std::min(box.x + box.width, cell.width); ++x) {
            uint8_t letter = 0;
            uint8_t edge = 0;
            for (int row = std::max(0, y - reach); row <= std::min(picture.height - 1, y + reach);
                 ++row) {
                for (int column = std::max(0, x - reach);
                     column <= std::min(picture.width - 1, x + reach); ++column) {
                    const int distance = (row - y) * (row - y) + (column - x) * (column - x);
                    const uint8_t coverage = picture.coverage[size_t(row) * picture.width + column];
                    if (coverage && distance <= reach * reach + 1) {
                        edge = std::max(edge, coverage);
                        if (distance < thick) {
                            letter = std::max(letter, coverage);
                        }
                    }
                }
            }
            if (edge) {
                // The edge also covers the ground under the letter, so it has to be laid down
                // first.
                blend(cell.x + x, cell.y + y, style.edge, edge / 255.0f);
                blend(cell.x + x, cell.y + y, mix(style.top, style.bottom, share), letter / 255.0f);
            }
        }
    }
}

void Canvas::caption(const std::string& text, float size, int left, int middle) {
    constexpr Lettering kStyle{{250, 236, 204}, {236, 214, 168}, kInk, 2};
    // letters() paints nothing outside its cell, so the cell is widened for the edge; moving it
    // left by as much keeps the words themselves where the caller wants them.
    constexpr int kMargin = kStyle.edgeWidth + 1;
    const int width =
        static_cast<int>(engine::measureText(text, {.face = "", .size = size}).width + 1);
    const int height = static_cast<int>(size * 1.5f);
    letters(text, size, {left - kMargin, middle - height / 2, width + 2 * kMargin, height}, kStyle);
}

void Canvas::picture(const engine::Image& picture, const Cell& part, const Cell& cell,
                     bool isMirrored) {
    // The smaller ratio makes both sides fit. A part of 100x50 in a cell of 50x50 gets scale 0.5,
    // becomes 50x25, begins 12 rows down and is read with 3x3 samples a pixel.
    const float scale = std::min(float(cell.width) / part.width, float(cell.height) / part.height);
    const int width = int(part.width * scale);
    const int height = int(part.height * scale);
    const int left = cell.x + (cell.width - width) / 2;
    const int top = cell.y + (cell.height - height) / 2;
    // Each pixel is the mean of those that it stands for; an enlarged one lies between four.
    const int samples = scale > 1 ? 1 : int(1 / scale) + 1;
    // Clamping to the part keeps its neighbours in the same picture from showing at the borders.
    // Mirroring follows the clamp, so it stays within the part too.
    const auto pixelAt = [&](int x, int y) {
        const int column = std::clamp(x, 0, part.width - 1);
        const int row = std::clamp(y, 0, part.height - 1);
        return &picture.getPixels()[(size_t(part.y + row) * picture.getWidth() + part.x +
                                     (isMirrored ? part.width - 1 - column : column)) *
                                    4];
    };
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Colour sum{0, 0, 0};
            float alpha = 0;
            const auto add = [&](const uint8_t* pixel, float share) {
                // Colours are weighted by their alpha and divided by its sum later; otherwise the
                // hidden colour of transparent pixels would tint the outlines.
                const float weight = share * pixel[3];
                sum = {sum.r + pixel[0] * weight, sum.g + pixel[1] * weight,
                       sum.b + pixel[2] * weight};
                alpha += weight;
            };
            for (int sample = 0; sample < samples * samples; ++sample) {
                const float across = (x + (sample % samples + 0.5f) / samples) / scale;
                const float down = (y + (sample / samples + 0.5f) / samples) / scale;
                if (samples > 1) {
                    add(pixelAt(int(across), int(down)), 1);
                    continue;
                }
                // Pixel centres lie at halves, so 2.75 is 2.25 past the first centre: column 2
                // gets 0.75 and column 3 gets 0.25. At the left border the value is negative, and
                // floor() gives -1 where a plain cast would give 0.
                const int column = int(std::floor(across - 0.5f));
                const int row = int(std::floor(down - 0.5f));
                const float right = across - 0.5f - column;
                const float below = down - 0.5f - row;
                add(pixelAt(column, row), (1 - right) * (1 - below));
                add(pixelAt(column + 1, row), right * (1 - below));
                add(pixelAt(column, row + 1), (1 - right) * below);
                add(pixelAt(column + 1, row + 1), right * below);
            }
            if (alpha > 0) {
                blend(left + x, top + y, {sum.r / alpha, sum.g / alpha, sum.b / alpha},
                      alpha / (255.0f * samples * samples));
            }
        }
    }
}

// Paints onto a second canvas, because a rim written into the pixels being read would count as
// picture and grow further.
void Canvas::rim(int width, Colour colour) {
    Canvas ground(m_width, m_height);
    std::vector<std::pair<int, int>> steps;
    for (int dy = -width; dy <= width; ++dy) {
        for (int dx = -width; dx <= width; ++dx) {
            // The 1 rounds the disc: for width 2 it keeps (2, 1) and drops only the four corners,
            // which leaves 21 steps.
            if (dx * dx + dy * dy <= width * width + 1) {
                steps.emplace_back(dx, dy);
            }
        }
    }
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            uint8_t most = 0;
            for (const auto& [dx, dy] : steps) {
                if (x + dx >= 0 && x + dx < m_width && y + dy >= 0 && y + dy < m_height) {
                    most = std::max(most, m_pixels[(size_t(y + dy) * m_width + x + dx) * 4 + 3]);
                }
            }
            ground.blend(x, y, colour, most / 255.0f);
        }
    }
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            const uint8_t* const pixel = &m_pixels[(size_t(y) * m_width + x) * 4];
            // The picture goes back on top, so the rim shows only where the picture is not opaque.
            ground.blend(x, y, {float(pixel[0]), float(pixel[1]), float(pixel[2])},
                         pixel[3] / 255.0f);
        }
    }
    m_pixels = std::move(ground.m_pixels);
}

// Width and height stay as they were while the pixels are given away, so blend() could no longer
// rely on its check of the borders.
engine::Image* Canvas::image() {
    return engine::Image::createFromPixels(m_width, m_height, std::move(m_pixels));
}
