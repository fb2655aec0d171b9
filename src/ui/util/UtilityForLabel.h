#pragma once

#include <string>
#include <vector>

#include "text/FontCodes.h"

namespace engine {
class Node;
}

namespace UtilityForLabel {

struct Piece {
    std::string text;
    FontCodes::FONT_COLOR color;
};
// Pieces of several colours in one line.
engine::Node* createMultiColorLabel(const std::vector<Piece>& pieces,
                                    FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_10);

}  // namespace UtilityForLabel
