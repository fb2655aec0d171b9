/*
 * Draws a small panel with a balloon, a title and one orb for each ally to whom the member's stock
 * assigns a valid slot. The orbs are laid out by the allies' present columns and rows.
 */
#include "battle/signs/SlotStock.h"

#include "battle/actors/Actor.h"
#include "battle/actors/Party.h"
#include "battle/bars/ChipSlot.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

// Its title stands above the balloon.
constexpr engine::Size kPanel{120, 96};
constexpr engine::Point kBalloon{60, 42};
constexpr engine::Size kCell{21, 23};
constexpr float kMark = 0.4f;

}  // namespace

engine::Node* createSlotStock(const Party& allies, const Actor& member) {
    auto* panel = engine::Node::create();
    panel->setContentSize(kPanel);
    // The panel also works without the balloon, because title and orbs hang on the panel itself.
    if (RZSSPlayer* balloon =
            RZSSPlayer::create("special_attack_dorritgeneral_balloon_1_anim.ssd", 0)) {
        balloon->setPosition(kBalloon);
        panel->addChild(balloon, 10);
    }
    const auto& layout = rzlayout::quest_ui::QUEST_SLOT_STOCK_PANEL_TITLE;
    engine::Sprite* title = UtilityForLayout::createSpriteFromRZLayout(layout);
    title->setPosition(kBalloon + layout.getPoint());
    panel->addChild(title, 11);
    allies.each([&](const Actor& ally) {
        const auto place = static_cast<size_t>(ally.slotIndex);
        // The stock is indexed by the ally's slotIndex; a place outside it counts as -1 and gets
        // no orb.
        const int slot = place < member.skill.slotStock.size() ? member.skill.slotStock[place] : -1;
        if (slot < 0 || slot >= static_cast<int>(SLOT_COUNT)) {
            return;
        }
        engine::Node* mark = ChipSlot::createOrb(static_cast<Slot>(slot));
        mark->setScale(kMark);
        // Columns run leftwards and rows downwards: column 1, row 2 gives x = 60 + 29 - 21 = 68
        // and y = 42 + 46 - 46 = 42.
        mark->setPosition(
            kBalloon + engine::Point{29 - kCell.width * static_cast<float>(ally.transform.column),
                                     46 - kCell.height * static_cast<float>(ally.transform.row)});
        panel->addChild(mark, 20);
    });
    return panel;
}

}  // namespace Quest
