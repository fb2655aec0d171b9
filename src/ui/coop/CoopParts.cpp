/*
 * Builds the numbers, text lines, buttons and luck signs of these screens and hangs them on the
 * parent that is passed in. Nothing is kept here between calls: a button is handed back, and the
 * caller passes it to setUsable whenever its state changes. addLuck falls back on addNumber, so
 * ordinary luck lines up like the other numbers.
 */
#include "ui/coop/CoopParts.h"

#include "data/character/CharacterDataLite.h"
#include "engine/Sprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

void CoopParts::addNumber(engine::Node* parent, const std::string& number, int font, float left,
                          float right, float y) {
    RZLabelAtlas* label = RZLabelAtlas::create(number, font);
    label->setAnchorPoint({0, 0.5f});
    label->setPosition({left, y});
    // The width is the distance between the edges: with left 100 and right 160 the digits get 60
    // and end at 160.
    label->setAlignment({left, y, right - left, 0}, FontCodes::FONT_ALIGNMENT_RIGHT);
    parent->addChild(label, 1);
}

void CoopParts::addLine(engine::Node* parent, const std::string& text, const engine::Rect& area,
                        int pattern, bool isPlain) {
    RZSlideText* line =
        RZSlideText::create(text, {.width = static_cast<int>(area.width),
                                   .height = static_cast<int>(area.height),
                                   .pattern = static_cast<FontCodes::FONT_PATTERN>(pattern),
                                   .isPlain = isPlain});
    line->setPosition(area.origin());
    parent->addChild(line, 1);
    line->startInnerScheduler();
}

RZCommonButton* CoopParts::addButton(engine::Node* parent, const std::string& picture,
                                     const engine::Point& place, const engine::Point& anchor,
                                     const TapAction& action) {
    RZCommonButton* button =
        RZCommonButton::createImageButton(picture, RZCommonButton::BUTTON_MEDIUM);
    // The place given belongs to the anchor, so it is shifted to the middle: a button of 100 by 40
    // with the anchor {0, 1} moves by {50, -20}.
    const engine::Size size = button->getContentSize();
    // The button bounces about its middle.
    button->setPosition(
        place + engine::Point{(0.5f - anchor.x) * size.width, (0.5f - anchor.y) * size.height});
    button->setCallback(action);
    parent->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST - 1), 1);
    return button;
}

void CoopParts::setUsable(RZCommonButton* button, bool isUsable) {
    constexpr engine::Color3 kBright{255, 255, 255};
    constexpr engine::Color3 kGrey{128, 128, 128};
    // The button's own shade has the shape of common buttons, so it isn't used.
    button->setEnabled(true, isUsable);
    // White brings the full colours back, so the same call undoes the grey.
    UtilityForKorvel::setColorRecursive(button, isUsable ? kBright : kGrey);
}

void CoopParts::addLuck(engine::Node* parent, const CharacterDataLite& character, float left,
                        float right, float y) {
    // The sign ignores the right edge; only a number is aligned to it.
    if (character.isMaxLuck()) {
        engine::Node* sign =
            UtilityForLayout::safeCreateForCCSprite("fight_together_text_luck_max.png");
        UtilityForKorvel::addChildAt(parent, sign, {left, y}, {0, 0.5f});
    } else {
        addNumber(parent, std::to_string(character.getLuck()),
                  RZLabelAtlas::FONT_TYPE_NUMBER_22_YELLOW, left, right, y);
    }
}
