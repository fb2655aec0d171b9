#pragma once

#include <filesystem>

#include "engine/Image.h"

// Draws the pictures that are more than a panel, from a description. Its lines, in drawing order:
//
//   size WIDTH HEIGHT
//   shape COLOUR[>COLOUR][@ALPHA] X,Y X,Y ...       the second colour is the one at the lower end
//   curve COLOUR[>COLOUR][@ALPHA] X,Y X,Y ...       the same through the points in a smooth line
//   text COLOUR[@ALPHA] SIZE X,Y WIDTH,HEIGHT TEXT  in the middle of its box
//
// Colours are RRGGBB, lengths pixels from the upper left.
engine::Image* drawPicture(const std::filesystem::path& description);
