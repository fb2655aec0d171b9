#pragma once

#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/TapAction.h"

class RZLabelAtlas;
class RZMenu;

namespace engine {
class Sprite;
}

// What bars, chips and signs are put together from, each centred on its place in the parent.

// Moves on by next(), from its first frame. Null when it is missing.
RZSSPlayer* addAnimation(engine::Node& parent, const std::string& file, int loop,
                         const engine::Point& place, int depth,
                         const RZSSTextureChangeData& changes = {});
// A missing picture is an empty one.
engine::Sprite* addPicture(engine::Node& parent, const std::string& file,
                           const engine::Point& place, int depth);
// Nothing when the picture is missing: a button that nobody sees would be in the way. With an
// anchor it stands at the place by a corner or an edge.
RZMenu* addPictureButton(engine::Node& parent, const std::string& file, const engine::Point& place,
                         int depth, const TapAction& tap, int priority = TouchPriority::LIST,
                         const engine::Point& anchor = {0.5f, 0.5f});
// Empty at first; null without the picture of its digits.
RZLabelAtlas* addNumber(engine::Node& parent, int fontType, const engine::Point& place, int depth);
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
