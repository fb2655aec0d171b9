/*
 * Builds the nodes for state icons and their turn numbers. A state is turned into the name of an
 * animation file, and the number is laid over the icon as a child of the same node. If the
 * animation cannot be made, the node still comes back, without an icon.
 */
#include "battle/bars/StatePicture.h"

#include <string>

#include "battle/data/StateKinds.h"
#include "engine/AtlasLabel.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr int kMostShown = 99;

// Some have a picture for each of their variants.
std::string fileOf(StateKind state) {
    switch (state) {
    case StateKind::DamageCut:
    case StateKind::CountedDamageCut: return "state_icon_damagecut_allcolor_wait.ssd";
    case StateKind::BlankSlots: return "state_icon_218_skill_debuff_wait.ssd";
    case StateKind::SlotFavour: return "state_icon_favorable_other_wait_1.ssd";
    // The state's info must have a picture here, since a string cannot be built from null.
    default: return std::string(infoOf(state).picture) + "_wait.ssd";
    }
}

}  // namespace

engine::Node* createTurnNumber(int turns) {
    if (turns > kMostShown) {
        return UtilityForLayout::safeCreateForCCSprite("quest_skill_turn_99over.png");
    }
    auto* number =
        engine::AtlasLabel::create(std::to_string(turns), "font_skill_turn.png", 7, 9, '*');
    if (number) {
        number->setAnchorPoint({0.5f, 0});
    }
    return number;
}

engine::Node* createStatePicture(StateKind state, int turns) {
    auto* node = engine::Node::create();
    // It plays by itself.
    if (RZSSPlayer* icon = RZSSPlayer::create(fileOf(state), 0)) {
        node->addChild(icon);
    }
    if (engine::Node* number = turns > 0 ? createTurnNumber(turns) : nullptr) {
        // The two kinds of number sit differently: 100 turns give the picture at 1.6, -9, while 99
        // give digits at 0, -13, anchored at the middle of their lower edge.
        number->setPosition(turns > kMostShown ? engine::Point{1.6f, -9} : engine::Point{0, -13});
        node->addChild(number, 1);
    }
    return node;
}

}  // namespace Quest
