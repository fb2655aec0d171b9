/*
 * Builds a centred label from a number and a font of digit pictures and hangs it in the parent;
 * the caller keeps the pointer for later changes.
 */
#include "scenes/arenafight/Digits.h"

namespace arenafight {

engine::AtlasLabel* addDigits(engine::Node& parent, const NumberFont& font, int number,
                              const engine::Point& place, int depth) {
    engine::AtlasLabel* const label = engine::AtlasLabel::create(
        std::to_string(number), font.file, font.cellWidth, font.cellHeight, font.firstCharacter);
    label->setAnchorPoint({0.5f, 0.5f});
    label->setPosition(place);
    parent.addChild(label, depth);
    return label;
}

}  // namespace arenafight
