/*
 * Builds the node for a state's icon out of looped animations and puts a number or a life bar over
 * it. The looks come from lookOf and the marks from marksOf, step by step; addLoop lets the steps
 * take turns by opacity, so all of them are children of the icon from the start. Depths order the
 * layers: the icon at 10, marks at their own depth, the number or bar at 20.
 */
#include "battle/signs/StatePicture.h"

#include <algorithm>
#include <string>

#include "battle/actors/AbnormalState.h"
#include "battle/signs/StateLook.h"
#include "engine/AtlasLabel.h"
#include "engine/Sprite.h"
#include "ui/animation/UIAnimation.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr int kMostTurnsOfState = 99;

struct Digits {
    const char* file;
    float width;
    float height;
    char32_t first;
};

// The last field is the character the sheet begins with: the default sheet starts at '*', six
// places before '0', the others at '0' itself.
Digits digitsOf(StateKind state) {
    switch (state) {
    case StateKind::Hunger: return {"font_combo_count_number.png", 7, 7, '0'};
    case StateKind::CountDown: return {"font_number_217.png", 7, 7, '0'};
    case StateKind::CountedEvasion:
    case StateKind::CountedDamageCut: return {"font_number_224_skill.png", 7, 7, '0'};
    case StateKind::CountedSkills: return {"font_number_226_skill.png", 7, 7, '0'};
    default: return {"font_skill_turn.png", 7, 9, '*'};
    }
}

// Of several it is the one with that number; they take turns.
void addLoop(engine::Node& icon, const StateMark& mark, size_t number, size_t count) {
    RZSSPlayer* const player =
        mark.sign.file.empty() ? nullptr : RZSSPlayer::create(mark.sign.file, 0, mark.sign.changes);
    if (!player) {
        return;
    }
    player->setPosition(mark.shift);
    player->setRotation(mark.rotation);
    player->setScale(mark.scale);
    icon.addChild(player, mark.depth);
    if (count > 1) {
        constexpr float kShown = 2;
        player->setOpacity(number == 0 ? 255 : 0);
        // The two waits add up to the same for each number, which keeps the loops in step: with
        // three of them, number 1 gets 2 and 2, number 2 gets 4 and 0.
        UIAnimation::delayFlashForever(player, kShown, kShown * static_cast<float>(number),
                                       kShown * static_cast<float>(count - 1 - number), 255);
    }
}

}  // namespace

engine::Node* createStateNumber(StateKind state, int number) {
    // At 0 most states show no number; counted skills do.
    if (state == StateKind::StoredLastTap || (number < 1 && state != StateKind::CountedSkills)) {
        return nullptr;
    }
    // 99 is still written in digits, 100 gives the picture.
    if (number > kMostTurnsOfState) {
        engine::Sprite* many = engine::Sprite::create("quest_skill_turn_99over.png");
        if (many) {
            many->setAnchorPoint({0.5f, 0});
            many->setPosition({1.6f, 0});
        }
        return many;
    }
    const Digits digits = digitsOf(state);
    auto* label = engine::AtlasLabel::create(std::to_string(number), digits.file, digits.width,
                                             digits.height, digits.first);
    label->setAnchorPoint({0.5f, 0});
    return label;
}

engine::Node* createStatePicture(const AbnormalState& state, int turns) {
    auto* icon = engine::Node::create();
    // A count of 0 still needs one round, or the icon would stay empty.
    const size_t steps = std::max<size_t>(1, stepsOf(state));
    // Otherwise only the marks over the icon tell them apart.
    const size_t icons = state.abnormalState == StateKind::SlotFactorChange ? steps : 1;
    for (size_t step = 0; step < steps; ++step) {
        if (step < icons) {
            addLoop(*icon, {.sign = lookOf(state, step).staying, .depth = 10}, step, icons);
        }
        for (const StateMark& mark : marksOf(state, step)) {
            addLoop(*icon, mark, step, steps);
        }
    }
    // This is asked before the number, so such a state shows no turns whatever was passed.
    if (state.hpCondition > 0) {
        // It lasts until so much damage was taken.
        addPicture(*icon, "quest_effect_sub_lifebar.png", {0, -9}, 20);
    } else if (engine::Node* number =
                   turns > 0 ? createStateNumber(state.abnormalState, turns) : nullptr) {
        // Added to the place that createStateNumber chose, so the picture for more than 99 keeps
        // its 1.6 to the right.
        number->setPosition(number->getPosition() + engine::Point{0, -13});
        icon->addChild(number, 20);
    }
    return icon;
}

engine::Node* createStatePicture(StateKind state, int turns) {
    AbnormalState plain;
    plain.abnormalState = state;
    return createStatePicture(plain, turns);
}

}  // namespace Quest
