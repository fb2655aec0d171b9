#pragma once

#include <string>

#include "engine/Image.h"

// Paints the pictures that looks.tsv doesn't know yet: flat panels that say what they are, so that
// whoever builds their screen sees what stands where. Lengths are pixels.
namespace PicturePainter {

// Without words the picture shows its name.
engine::Image* paint(const std::string& name, const std::string& words, int width, int height);

// Whether somebody would read that name, who shouldn't: the picture wants a row of looks.tsv.
bool writesFileName(const std::string& name, const std::string& words, int width, int height);

// The characters of a number sheet, each in its cell, from the first one on.
engine::Image* paintNumbers(const std::string& name, int cellWidth, int cellHeight, char first);

}  // namespace PicturePainter
