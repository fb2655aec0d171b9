#pragma once

#include "engine/Node.h"
#include "ui/label/RZLabelAtlas.h"

class CharacterDataLite;
class RZNodeAnimator;
namespace rzlayout {
class Layout;
}

// What several screens show alike of a character's values and growth.
namespace UtilityForCharacter {

// A value that takes turns with what materials have added to it, each in the look of its layout and
// in the place of the value. The caller starts the animation.
RZNodeAnimator* generateLabelForPlusOnTTF(int value, int plus, const rzlayout::Layout& place,
                                          const rzlayout::Layout& plusLook);
// The same in digit pictures, for the caller to place.
RZNodeAnimator* generateLabelForPlusOnAtlas(int value, int plus, const rzlayout::Layout& look,
                                            const rzlayout::Layout& plusLook,
                                            int fontType = RZLabelAtlas::FONT_TYPE_NUMBER_16);

// How far the character has gone beyond its highest level; null for one that can't.
engine::Node* createLevelLimitBreakInfo(const CharacterDataLite& character);
// Null for characters without luck.
constexpr int LUCK_FONT = RZLabelAtlas::FONT_TYPE_NUMBER_22_YELLOW;
engine::Node* createLuckInfo(const CharacterDataLite& character, int font = LUCK_FONT);
// Limit breaks and luck in one place, where they take turns; null without either.
constexpr engine::Size GROWTH_INFO_SIZE{51, 18};
engine::Node* createGrowthInfo(const CharacterDataLite& character, int luckFont = LUCK_FONT);

}  // namespace UtilityForCharacter
