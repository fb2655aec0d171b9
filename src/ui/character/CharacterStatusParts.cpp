/*
 * Builds the small nodes that show a character's values, limit breaks and luck. The two label
 * functions make a value and its plus and let takeTurns() join them in one animator.
 * createGrowthInfo() gathers the blocks for limit breaks and luck, drops those that don't apply to
 * the character and lets the others alternate. A null result means that there is nothing to show,
 * so callers must check for it before adding the node.
 */
#include "ui/character/CharacterStatusParts.h"

#include "data/character/CharacterDataLite.h"
#include "data/character/LevelLimitBreak.h"
#include "db/models/master/character/MstLevelLimitBreakModel.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr engine::Color3 kGrey{128, 128, 128};

// The plus is null when materials have added nothing. The times are set here so that text and
// digit pictures change in the same rhythm.
RZNodeAnimator* takeTurns(Node* value, Node* plus) {
    RZNodeAnimator* labels = RZNodeAnimator::createWithSprites(value, plus);
    labels->setPrimaryWaitDuration(2);
    labels->setSecondaryWaitDuration(0.3f);
    labels->setFadeDuration(0.6f);
    return labels;
}

// In the middle of its place, on the lower edge.
Node* createFigure(const std::string& text, const rzlayout::Layout& look,
                   const rzlayout::Layout& place) {
    RZLabelTTF* label = RZLabelTTF::createWithLayout(text, look);
    label->resetAdjust();
    label->setAnchorPoint({0.5f, 0});
    label->setPosition({place.getCenterPoint().x, place.getPoint().y});
    return label;
}

Node* createNumber(const char* format, int value, const rzlayout::Layout& look, int fontType) {
    constexpr int kWide = 10'000;
    RZLabelAtlas* number = RZLabelAtlas::create(
        formatText(format, value), fontType, RZLabelTTF::getColorFromPattern(look.getFontColor()));
    // Numbers from 10000 on have a fifth digit and are drawn at 0.8 of their size, a little higher
    // to make up for it; 9999 still has full size. The label is checked first because it may be
    // null.
    if (number && value >= kWide) {
        number->setScale(0.8f);
        number->setPosition({0, 1.5f});
    }
    return number;
}

// Adds nothing, and answers false, when the next step isn't known.
bool addProgress(Node* block, const CharacterDataLite& character) {
    // Taken once, so that both steps are looked up for the same moment.
    const int64_t now = Clock::wallSeconds();
    const int step = character.levelLimitBreakStep;
    const auto next = MstLevelLimitBreakModel::getLevelLimitBreakModelFromStep(step + 1, now);
    if (!next) {
        return false;
    }
    const auto current = MstLevelLimitBreakModel::getLevelLimitBreakModelFromStep(step, now);
    // The counts of the steps are totals, so what the current step took is subtracted from both
    // figures. With 25 done, the current step at 20 and the next at 30, the label reads 5/10 and
    // the gauge stands at 50. Without a model for the current step, counting starts at 0.
    const int start = current ? current->compositionCount.value() : 0;
    const int done = character.levelLimitBreakCompositionCount - start;
    const int needed = next->compositionCount - start;
    addChildAt(block, safeCreateForCCSprite("reinforce_confirm_base_gauge_short_bg.png"), {13, 2},
               {0, 0});
    auto* gauge = engine::ProgressTimer::create(
        safeCreateForCCSprite("reinforce_confirm_base_short_gauge.png"));
    gauge->setMidpoint({0, 0});
    gauge->setBarChangeRate({1, 0});
    // If the next step needs nothing more than the current one, the gauge is full; this also
    // avoids dividing by zero.
    gauge->setPercentage(needed > 0 ? 100 * static_cast<float>(done) / static_cast<float>(needed)
                                    : 100);
    addChildAt(block, gauge, {17, 6}, {0, 0});
    Node* count =
        RZLabelAtlas::create(formatText("%d/%d", done, needed), RZLabelAtlas::FONT_TYPE_NUMBER_12);
    addChildAt(block, count, {31, 5}, {0.5f, 0});
    return true;
}

}  // namespace

RZNodeAnimator* UtilityForCharacter::generateLabelForPlusOnTTF(int value, int plus,
                                                               const rzlayout::Layout& place,
                                                               const rzlayout::Layout& plusLook) {
    return takeTurns(createFigure(std::to_string(value), place, place),
                     plus > 0 ? createFigure(formatText("%+d", plus), plusLook, place) : nullptr);
}

RZNodeAnimator* UtilityForCharacter::generateLabelForPlusOnAtlas(int value, int plus,
                                                                 const rzlayout::Layout& look,
                                                                 const rzlayout::Layout& plusLook,
                                                                 int fontType) {
    // The digits have one width, so they stay in their columns.
    return takeTurns(createNumber("%4d", value, look, fontType),
                     plus > 0 ? createNumber("%+4d", plus, plusLook, fontType) : nullptr);
}

// Null comes back in two cases: the character has no level limit break, or he isn't at the highest
// step and the next one isn't known at this time.
Node* UtilityForCharacter::createLevelLimitBreakInfo(const CharacterDataLite& character) {
    if (!character.levelLimitBreakEnabled) {
        return nullptr;
    }
    Node* block = Node::create();
    block->setContentSize(GROWTH_INFO_SIZE);
    // Asked before addProgress(), which fails without a next step. At the highest step a full
    // gauge picture takes the place of the progress.
    const bool isHighest = isLevelLimitBreakMax(character);
    if (isHighest) {
        addChildAt(block, safeCreateForCCSprite("reinforce_confirm_max_gauge_short_bg2.png"),
                   {13, 2}, {0, 0});
    } else if (!addProgress(block, character)) {
        return nullptr;
    }
    constexpr Point kIcon{9, 9};
    addChildAt(block, safeCreateForCCSprite("UI_CharacterCommon_icon_levelUpperLimit.png"), kIcon,
               {0.5f, 0.5f});
    Node* step = RZLabelAtlas::create(std::to_string(character.levelLimitBreakStep),
                                      isHighest ? RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S_RED
                                                : RZLabelAtlas::FONT_TYPE_HEADER_NUMBER_S);
    // Added after the icon at the same point, so the number lies on top of it.
    addChildAt(block, step, kIcon);
    if (!canApplyLevelLimitBreak(character)) {
        // Colours everything that is in the block so far. The lock has to be added afterwards to
        // keep its own colours.
        UtilityForKorvel::setColorRecursive(block, kGrey);
        addChildAt(block, safeCreateForCCSprite("character_detail_icon_lock_ability.png"), {51, 11},
                   {0.5f, 0.5f});
    }
    return block;
}

// At the highest luck a picture replaces the number. Both are anchored at their right edge, so a
// longer number grows to the left and stays in the box.
Node* UtilityForCharacter::createLuckInfo(const CharacterDataLite& character, int font) {
    if (!character.isNormalCharacter()) {
        return nullptr;
    }
    Sprite* background = safeCreateForCCSprite("character_detail_box_luck.png");
    background->setAnchorPoint({0, 0});
    if (character.isMaxLuck()) {
        addChildAt(background, safeCreateForCCSprite("fight_together_text_luck_max.png"),
                   {46, 1.5f}, {1, 0});
    } else if (Node* luck = RZLabelAtlas::create(std::to_string(character.getLuck()), font)) {
        addChildAt(background, luck, {43.5f, 4}, {1, 0});
    }
    return background;
}

Node* UtilityForCharacter::createGrowthInfo(const CharacterDataLite& character, int luckFont) {
    std::vector<Node*> blocks = {createLevelLimitBreakInfo(character),
                                 createLuckInfo(character, luckFont)};
    // Either block may be null, and the animator should get only real ones. With neither left
    // there is no node at all.
    std::erase(blocks, nullptr);
    if (blocks.empty()) {
        return nullptr;
    }
    auto* turns = RZNodeAnimators::createWithSprites(blocks, {.fade = 0.25f, .hold = 2});
    turns->setContentSize(GROWTH_INFO_SIZE);
    // Unlike the labels with a plus, this node comes back already running, so the caller only
    // places it.
    turns->startAnimation();
    return turns;
}
