#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"
#include "text/FontCodes.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/TapAction.h"

class RZLabelAtlas;
class RZLabelTTF;
class RZMenu;

namespace engine {
class Sprite;
}

// What screens, bars, chips and signs are put together from: each part with its anchor on a place
// in the parent, which is its middle unless told.

// Moves on by next(), from its first frame. Null when it is missing.
RZSSPlayer* addAnimation(engine::Node& parent, const std::string& file, int loop,
                         const engine::Point& place, int depth,
                         const RZSSTextureChangeData& changes = {});
// A missing picture is an empty one.
engine::Sprite* addPicture(engine::Node& parent, const std::string& file,
                           const engine::Point& place, int depth);
engine::Sprite* addPicture(engine::Node& parent, const std::string& file,
                           const engine::Point& place, const engine::Point& anchor = {0.5f, 0.5f},
                           int depth = 0);
// One line.
RZLabelTTF* addText(engine::Node& parent, const std::string& words, const engine::Point& place,
                    const engine::Point& anchor = {0.5f, 0.5f},
                    FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_10,
                    FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL);
// Nothing when the picture is missing: a button that nobody sees would be in the way. With an
// anchor it stands at the place by a corner or an edge.
RZMenu* addPictureButton(engine::Node& parent, const std::string& file, const engine::Point& place,
                         int depth, const TapAction& tap, int priority = TouchPriority::LIST,
                         const engine::Point& anchor = {0.5f, 0.5f});
// Null without the picture of its digits.
RZLabelAtlas* addNumber(engine::Node& parent, const std::string& digits, int fontType,
                        const engine::Point& place, const engine::Point& anchor = {0.5f, 0.5f});
// Empty at first.
RZLabelAtlas* addNumber(engine::Node& parent, int fontType, const engine::Point& place, int depth);
// Whether the frame that is shown has a mark that begins so.
bool isAtMark(const RZSSPlayer& player, std::string_view beginning);
// Moves all of them on by a frame. Those that have ended go.
void playOnce(std::vector<RZSSPlayer*>& players);
// Takes what may be null out of its parent, and forgets it. The part is a pointer or a Ref.
template <class Part>
void removePart(Part& part) {
    if (part) {
        part->removeFromParent();
        part = nullptr;
    }
}
