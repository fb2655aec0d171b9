/*
 * Places a sign and a number side by side on a chip and shows both while the count is above zero,
 * touching the nodes only when the count changes.
 */
#include "battle/bars/ChipCounter.h"

#include "engine/AtlasLabel.h"
#include "engine/Sprite.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {

ChipCounter::ChipCounter(engine::Node& chip, const Look& look)
    : m_sign(UtilityForLayout::safeCreateForCCSprite(look.sign)),
      m_number(
          engine::AtlasLabel::create("", look.digits, look.digit.width, look.digit.height, '*')) {
    // The sign ends at look.place and the number starts there, so a longer number grows to the
    // right and never covers the sign.
    m_sign->setAnchorPoint({1, 0});
    if (m_number) {
        m_number->setAnchorPoint({0, 0});
    }
    for (engine::Node* node :
         {static_cast<engine::Node*>(m_sign), static_cast<engine::Node*>(m_number)}) {
        if (node) {
            node->setPosition(look.place);
            node->setScale(look.scale);
            node->setVisible(false);
            chip.addChild(node, look.depth);
        }
    }
}

// The nodes start hidden and m_shown starts at 0, so a first show(0) can return early.
void ChipCounter::show(int turns) {
    if (turns == m_shown) {
        return;
    }
    m_shown = turns;
    m_sign->setVisible(turns > 0);
    if (m_number) {
        m_number->setString(turns > 0 ? std::to_string(turns) : "");
        m_number->setVisible(turns > 0);
    }
}

void ChipCounter::setColor(const engine::Color3& color) {
    m_sign->setColor(color);
    if (m_number) {
        m_number->setColor(color);
    }
}

}  // namespace Quest
