#include "ui/character/BoostCard.h"

#include <algorithm>

#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;

namespace {

// In the middle of the frame, or alone without one.
Node* putInFrame(Node* content, const std::string& file, const engine::Size& size) {
    engine::NineSlice* const frame = engine::NineSlice::create(file, {}, {1, 1, 7, 7});
    if (!frame) {
        return content;
    }
    frame->setContentSize(size);
    content->setAnchorPoint({0.5f, 0.5f});
    content->setPosition(UtilityForKorvel::getNodeCenter(size));
    frame->addChild(content);
    return frame;
}

}  // namespace

Node* createBoostCard(const std::string& description, const std::vector<int64_t>& characterIds,
                      const std::string& frame) {
    constexpr float kWidth = 240;
    constexpr float kInner = 226;
    constexpr float kMargin = 10;
    RZTextArea* const words = RZTextArea::createTextAreaAutoResizeHeight(
        description, kInner - kMargin,
        {.pattern = RZTextArea::FONT_PATTERN_12, .alignment = RZTextArea::FONT_ALIGNMENT_CENTER});
    std::vector<Node*> icons;
    for (const int64_t id : characterIds) {
        if (auto* const icon =
                UtilityForCharacter::createNormalCharacterIconSprite(static_cast<int>(id))) {
            icon->addVersusIcon();
            icons.push_back(icon);
        }
    }
    engine::Sprite* const rope = UtilityForLayout::safeCreateForCCSprite("common_line_rope_l.png");
    rope->setScaleX(std::min(1.0f, kInner / std::max(rope->getContentSize().width, 1.0f)));

    InfoColumn column(kWidth);
    column.addGap(kMargin);
    column.addNode(
        putInFrame(words, frame + "2.png", {kInner, words->getContentSize().height + kMargin}), 0);
    column.addNode(rope, 0);
    column.addIcons(icons);
    Node* const content = column.build();
    return putInFrame(content, frame + ".png", content->getContentSize());
}
