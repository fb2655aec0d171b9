#pragma once

#include <functional>
#include <string>

#include "engine/Color.h"
#include "engine/Geometry.h"

// Pictures made up for tests. They are entered into the texture cache, so that a sprite finds one
// under its name as it would find a file. Sizes are pixels, twice the points.

// The colour of each pixel; the place counts from the top left, from 0 to 1.
using Brush = std::function<engine::Color4(engine::Point place)>;

void paint(const std::string& name, int width, int height, const Brush& brush);
void paint(const std::string& name, int width, int height, const engine::Color4& color);

// Round and golden.
void paintCoin(const std::string& name, int side);
// A rounded plank with a rim, to be stretched.
void paintFrame(const std::string& name, int side);
// Cells with the characters from the first on, in rows.
void paintCharacters(const std::string& name, int cellWidth, int cellHeight, int columns,
                     const std::string& characters);
