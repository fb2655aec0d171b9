#pragma once

#include <functional>
#include <string>

#include "engine/Geometry.h"
#include "text/FontCodes.h"

class RZCommonButton;
class RZLabelTTF;
class RZPopupWindow;
struct FacilityData;
namespace engine {
class Node;
}
namespace rzlayout {
class Layout;
}

// The windows of the mining island's popups, and what they have in common. Each is a picture on
// which every part has its place.
namespace IslandWindow {

using Action = std::function<void()>;

enum class Kind {
    Small,   // what has risen
    Medium,  // a facility that works
    Large,   // results, effects, one that is still locked
    Higher,  // what the next level takes
    Highest  // the list of all
};
RZPopupWindow* create(Kind kind);

// ---- parts without a place ----
engine::Node* createPlate(const engine::Size& size);
engine::Node* createTitle(const std::string& words,
                          FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL);
// A facility's picture at that level over what it does.
engine::Node* createView(const FacilityData& facility, int level, const std::string& description,
                         FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL);

// ---- in their places ----
void addTitle(RZPopupWindow& window, const std::string& words,
              FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL);
// Below the title.
void addView(RZPopupWindow& window, engine::Node* view);
void addPlate(RZPopupWindow& window, const rzlayout::Layout& place);
RZCommonButton* addButton(RZPopupWindow& window, RZCommonButton* button,
                          const rzlayout::Layout& place);
RZCommonButton* addPictureButton(RZPopupWindow& window, const rzlayout::Layout& picture,
                                 const rzlayout::Layout& place, const Action& action);
void addCloseButton(RZPopupWindow& window, const Action& close);

}  // namespace IslandWindow
