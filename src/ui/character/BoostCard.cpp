/*
 * Builds a card as a column: framed words, a line, the characters' icons and, if given, a
 * promotion text. The column is built before the outer frame, which needs its size. The node
 * returned is that frame, holding all the rest.
 */
#include "ui/character/BoostCard.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;

namespace {

// In the middle of the frame.
Node* putInFrame(Node* content, const std::string& file, const engine::Size& size) {
    // The frame doesn't measure its content; the caller's size has to fit it.
    engine::NineSlice* const frame = engine::NineSlice::create(file, {}, {1, 1, 7, 7});
    frame->setContentSize(size);
    content->setAnchorPoint({0.5f, 0.5f});
    content->setPosition(UtilityForKorvel::getNodeCenter(size));
    frame->addChild(content);
    return frame;
}

}  // namespace

Node* createBoostCard(const BoostCard& card) {
    constexpr float kWidth = 240;
    constexpr float kInner = 226;
    constexpr float kMargin = 10;
    // Text wraps at 216, which leaves 5 on either side within the inner frame.
    const auto createText = [](const std::string& text) {
        return RZTextArea::createTextAreaAutoResizeHeight(
            text, kInner - kMargin,
            {.pattern = RZTextArea::FONT_PATTERN_12,
             .alignment = RZTextArea::FONT_ALIGNMENT_CENTER});
    };
    RZTextArea* const words = createText(card.description);
    std::vector<Node*> icons;
    for (const int64_t id : card.characterIds) {
        const auto character =
            CharacterDataFactory::createLiteCharacterDataFromMasterData(static_cast<int>(id));
        // Ids without character data, or without an icon, are left out and the others still shown.
        if (Node* const icon = character ? RZCharacterIconSprite::create(*character) : nullptr) {
            icon->setScale(card.iconScale);
            icons.push_back(icon);
        }
    }
    engine::Sprite* const rope = UtilityForLayout::safeCreateForCCSprite(card.line);
    rope->setScaleX(std::min(1.0f, kInner / std::max(rope->getContentSize().width, 1.0f)));

    InfoColumn column(kWidth);
    column.addGap(kMargin);
    column.addNode(
        putInFrame(words, card.frame + "2.png", {kInner, words->getContentSize().height + kMargin}),
        0);
    column.addNode(rope, 0);
    column.addIcons(icons);
    if (!card.promotion.empty()) {
        column.addNode(createText(card.promotion));
    }
    Node* const content = column.build();
    return putInFrame(content, card.frame + ".png", content->getContentSize());
}
