#pragma once

#include <string>

#include "engine/Image.h"
#include "sample/resources/People.h"
#include "sample/resources/SignSheet.h"

// Draws the pictures that are more than a panel, from a description. Its lines, in drawing order:
//
//   size WIDTH HEIGHT
//   shape COLOUR[>COLOUR][@ALPHA] X,Y X,Y ...       the second colour is the one at the lower end
//   curve COLOUR[>COLOUR][@ALPHA] X,Y X,Y ...       the same through the points in a smooth line
//   panel COLOUR[>COLOUR][@ALPHA] RADIUS X,Y WIDTH,HEIGHT   with round corners
//   text COLOUR[@ALPHA] SIZE X,Y WIDTH,HEIGHT TEXT  in the middle of its box
//   letters SIZE X,Y WIDTH,HEIGHT TEXT              the same in golden letters
//   caption SIZE X,Y TEXT                           begins there, with the middle of its line
//   sign SIGN X,Y WIDTH,HEIGHT                      a coloured sign that looks.tsv has, too
//   person NUMBER SCALE X,Y                         one of people.tsv, with the soles there
//
// Colours are RRGGBB, lengths pixels from the upper left.
engine::Image* drawPicture(const std::string& description, const People& people,
                           const SignSheet& signs);
