#pragma once

#include <string>

#include "engine/Geometry.h"

namespace engine {
class Node;
}
class CharacterDataLite;
class RZCommonButton;
class TapAction;

// What the screens of the event for two share.
namespace CoopParts {

// Between its left and right edge the number stands at the right; the label's middle is at y.
void addNumber(engine::Node* parent, const std::string& number, int font, float left, float right,
               float y);
// A line that moves where it is too long.
void addLine(engine::Node* parent, const std::string& text, const engine::Rect& area,
             int pattern = 0, bool isPlain = false);
// With its anchor at that place.
RZCommonButton* addButton(engine::Node* parent, const std::string& picture,
                          const engine::Point& place, const engine::Point& anchor,
                          const TapAction& action);
// One that can't be used is grey.
void setUsable(RZCommonButton* button, bool isUsable);
// How lucky somebody is; the sign for the most stands at the left.
void addLuck(engine::Node* parent, const CharacterDataLite& character, float left, float right,
             float y);

}  // namespace CoopParts
