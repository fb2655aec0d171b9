/*
 * Puts differently coloured labels side by side in one node, which ends up as wide as the line and
 * as high as its tallest piece.
 */
#include "ui/util/UtilityForLabel.h"

#include <algorithm>
#include <cmath>

#include "ui/label/RZLabelTTF.h"

engine::Node* UtilityForLabel::createMultiColorLabel(const std::vector<Piece>& pieces,
                                                     FontCodes::FONT_PATTERN pattern) {
    engine::Node* const line = engine::Node::create();
    engine::Size size;
    for (const Piece& piece : pieces) {
        RZLabelTTF* label = RZLabelTTF::createWithColor(piece.text, pattern, piece.color);
        label->setAnchorPoint({0, 0});
        // Between pixels a text would blur.
        label->setPosition({std::trunc(size.width), 0});
        line->addChild(label);
        // With pieces 20.6 and 10.5 wide, the second starts at 20 and the line is 30.5 wide.
        size = {std::trunc(size.width) + label->getContentSize().width,
                std::max(size.height, label->getContentSize().height)};
    }
    line->setContentSize(size);
    return line;
}
