#pragma once

#include <string>

#include "engine/Geometry.h"

namespace engine {
class MenuItem;
class Node;
class ProgressTimer;
class Sprite;
}  // namespace engine
namespace rzlayout {
class Layout;
}
class RZLabelAtlas;
class RZMenu;
class RZMenuItemSprite;
class RZSSPlayer;
class TapAction;

// Turns the records of the layout tables into nodes, and puts nodes into their places. A missing
// picture or animation is logged and stood in for by an empty one.
namespace UtilityForLayout {

constexpr int DEFAULT_TOUCH_PRIORITY = -128;

// ---- from layout records: each stands at the record's centre; with an origin, in a parent that
// lies there ----
engine::Sprite* createSpriteFromRZLayout(const rzlayout::Layout& layout,
                                         const engine::Point& origin = {});
// Another picture in the record's place.
engine::Sprite* createSpriteFromFilenameWithWithRZLayout(const std::string& fileName,
                                                         const rzlayout::Layout& layout);
// Gives the sprite the record's picture and place; nothing changes without the picture.
void changeTextureFromRZLayout(engine::Sprite* sprite, const rzlayout::Layout& layout);

RZMenuItemSprite* createRZMenuItemSpriteFromRZLayout(const rzlayout::Layout& layout,
                                                     const engine::Point& origin = {});
RZMenuItemSprite* createRZMenuItemLabelSpriteFromRZLayout(const rzlayout::Layout& layout,
                                                          const std::string& text,
                                                          float offsetY = 0);
// An invisible tap area as large as the record.
RZMenuItemSprite* createBlankRZMenuItemFromRZLayout(const rzlayout::Layout& layout);

// Menus of one item.
RZMenu* createCCMenuFromRZLayout(const rzlayout::Layout& layout, const TapAction& action,
                                 int tag = -1, int touchPriority = DEFAULT_TOUCH_PRIORITY);
RZMenu* createBlankRZMenuFromRZLayout(const rzlayout::Layout& layout, const TapAction& action,
                                      int tag = -1, int touchPriority = DEFAULT_TOUCH_PRIORITY);
RZMenu* packageCommonButton(engine::MenuItem* item, int touchPriority);

RZSSPlayer* createSSPlayerFromRZLayout(const rzlayout::Layout& layout,
                                       const engine::Point& origin = {});
// Grows from the left; its lower left corner stands at the record's.
engine::ProgressTimer* createProgressTimerFromRZLayout(const rzlayout::Layout& layout);

// A number in one of the game's digit pictures (ui/tables/number-fonts.tsv).
RZLabelAtlas* createNumberFromRZLayout(const std::string& text, int fontType,
                                       const rzlayout::Layout& layout);

engine::Sprite* safeCreateForCCSprite(const std::string& fileName);
RZSSPlayer* safeCreateForSSPlayer(const std::string& fileName);

// ---- places ----
// Puts a node that is taller or lower than its record so that the upper edges meet, and then lower
// by the extra. Answers by how much it is taller.
float setAdjustYPosFromLayout(engine::Node* node, const rzlayout::Layout& layout,
                              const engine::Point& origin, float extra);
// The node stays where it is on the screen.
void keepPositionAndChangeAnchorPoint(engine::Node* node, const engine::Point& anchor);

// Makes a container, and the containers in it, as large as what they hold and their origin.
void adjustContentSize(engine::Node* node);
// Lines the children up along (1, 0), to the right, or (0, 1), upwards, and sizes the node to them.
void alignChildren(engine::Node* node, const engine::Point& direction, const engine::Point& anchor,
                   float spacing);
// Two nodes one above the other in a new container.
engine::Node* alignPartsHorizontal(engine::Node* upper, engine::Node* lower, float spacing);
// A container that the node's edges stick out of, by the margins or by half of them.
engine::Node* removeMargin(engine::Node* node, float top, float bottom, float left, float right,
                           bool isHalved);

struct CheckboxOptions {
    std::string frameImage;
    std::string checkImage;
    bool isTickVisible = false;
};
// The tick of each box is the item's user object.
RZMenu* createCheckboxMenu(int count, const CheckboxOptions& options, const TapAction& action);

}  // namespace UtilityForLayout
