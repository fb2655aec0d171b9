/*
 * Builds two pieces of a character list's screen: a flag made of a fixed head and a state word
 * over a background sprite, and a text on a plate that fits it. The flag's labels are made once in
 * init and kept as members, so show only rewrites and recolours them. It uses both without a check
 * and must therefore come after a successful init.
 */
#include "ui/character/FilterFlag.h"

#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "text/character_box.h"
#include "text/common.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterbox.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::characterbox;

FilterFlag* FilterFlag::create() {
    return engine::make<FilterFlag>();
}

bool FilterFlag::init() {
    if (!Node::init()) {
        return false;
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(CURRENT_FILTER_FLAG_BG));
    m_head = RZLabelTTF::createWithLayout(rzresource::character_box::CURRENT_FILTER_FLAG_HEAD,
                                          CURRENT_FILTER_FLAG_HEAD);
    addChild(m_head);
    m_state =
        RZLabelTTF::createWithLayout(rzresource::common::OFF_STR, CURRENT_FILTER_FLAG_CONTENT);
    addChild(m_state);
    return true;
}

void FilterFlag::show(bool isFiltering) {
    const auto color = isFiltering ? FontCodes::FONT_COLOR_YELLOW : FontCodes::FONT_COLOR_NORMAL;
    m_state->setString(isFiltering ? rzresource::common::ON_STR : rzresource::common::OFF_STR);
    m_state->setColor(color);
    m_head->setColor(color);
}

engine::Node* createEmptyNotice(const std::string& words) {
    constexpr float kMargin = 30;
    const engine::Rect box = MATCH_CHARACTER_NONE.getRect();
    RZTextArea* notice = RZTextArea::createTextAreaAutoResizeHeight(
        words, box.width,
        {.pattern = MATCH_CHARACTER_NONE.getFontPattern(),
         .alignment = MATCH_CHARACTER_NONE.getAlignment(),
         .lineSpace = 5});
    auto* plate = engine::NineSlice::create(MATCH_CHARACTER_NONE_BG.getFilename());
    // kMargin is the total added to each dimension, not to each side: a box 200 wide gives a plate
    // 230 wide. The height is known only once the text area has grown to its words, so the plate
    // is sized after it.
    const engine::Size size{box.width + kMargin, notice->getContentSize().height + kMargin};
    plate->setContentSize(size);
    plate->setAnchorPoint({0.5f, 0.5f});
    UtilityForKorvel::addChildAt(plate, notice, {size.width / 2, size.height / 2});
    return plate;
}
