#pragma once

#include <string>

#include "engine/Geometry.h"
#include "text/FontCodes.h"

class RZLabelAtlas;
namespace engine {
class Node;
}
namespace rzlayout {
class Layout;
}
namespace rzresource {
struct RZLabelAtlasResource;
}

// A number in a look of the text tables, at an edge of its place. The origin is where the parent
// lies on the screen. Null without the picture of its digits.
struct ArenaNumber {
    const rzresource::RZLabelAtlasResource& look;
    std::string text;
    const rzlayout::Layout& place;
    FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL;
    FontCodes::FONT_ALIGNMENT alignment = FontCodes::FONT_ALIGNMENT_RIGHT;
    engine::Point origin = {};

    RZLabelAtlas* addTo(engine::Node* parent) const;
};
