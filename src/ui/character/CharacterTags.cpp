/*
 * Builds the ribbons that show a character's tags, singly, as buttons, in a grid or in a scrolling
 * frame. createTag() makes one ribbon, and the other functions build on it: createTags() hands its
 * ribbons to alignNodes() for two columns, and the frame puts that grid into a scroll view. A tag
 * button carries a hidden shadow, which setShadowVisible() later finds by its tag number.
 */
#include "ui/character/CharacterTags.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Size;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr int kColumns = 2;
constexpr int kShadowTag = 1;

}  // namespace

Sprite* CharacterTags::createTag(const MstCharacterTagModel& tag, bool isSmall) {
    // The category of the tag is part of the picture's name, so each category needs a picture in
    // both sizes.
    Sprite* ribbon =
        safeCreateForCCSprite(formatText(isSmall ? "character_detail_charatag_ribon_s_%d.png"
                                                 : "character_detail_charatag_ribon_%d.png",
                                         tag.category.value()));
    const Size& size = ribbon->getContentSize();
    // The name gets less width than the ribbon, to stay clear of its ends: a small ribbon of 100
    // leaves 80, starting at 6.
    RZSlideText* name = RZSlideText::create(
        tag.name, {.width = static_cast<int>(size.width) - (isSmall ? 20 : 26),
                   .height = static_cast<int>(size.height),
                   .pattern = isSmall ? FontCodes::FONT_PATTERN_10 : FontCodes::FONT_PATTERN_11});
    name->setAnchorPoint({0, 0.5f});
    name->setPosition({isSmall ? 6.0f : 8.0f, size.height / 2 + 2});
    name->startInnerScheduler();
    ribbon->addChild(name);
    return ribbon;
}

// The first node sets the cell size for all, so the nodes should be equally large. The number of
// columns must be above 0, as it is a divisor.
Node* CharacterTags::alignNodes(const std::vector<Node*>& nodes, int columns, float spacingX,
                                float spacingY) {
    Node* grid = Node::create();
    grid->setAnchorPoint({0.5f, 1});
    // An empty grid has to leave here, since front() needs at least one node.
    if (nodes.empty()) {
        return grid;
    }
    const Size cell = nodes.front()->getContentSize();
    const int count = static_cast<int>(nodes.size());
    // Rounds up, so a last row that isn't full counts too: 5 nodes in 2 columns give (5 + 1) / 2 =
    // 3 rows.
    const auto rows = static_cast<float>((count + columns - 1) / columns);
    const float height = cell.height * rows + (rows - 1) * spacingY;
    const auto width = static_cast<float>(columns);
    grid->setContentSize({cell.width * width + (width - 1) * spacingX, height});
    for (int i = 0; i < count; ++i) {
        nodes[i]->setAnchorPoint({0, 1});
        // Rows fill from left to right and go down from the top edge. In 2 columns the node with
        // index 3 stands in the second column of the second row.
        nodes[i]->setPosition(
            {(cell.width + spacingX) * static_cast<float>(i % columns),
             height - static_cast<float>(i / columns) * (cell.height + spacingY)});
        grid->addChild(nodes[i]);
    }
    return grid;
}

Node* CharacterTags::createTags(const std::vector<MstCharacterTagModel>& tags, bool isSmall) {
    std::vector<Node*> ribbons;
    for (const MstCharacterTagModel& tag : tags) {
        ribbons.push_back(createTag(tag, isSmall));
    }
    return alignNodes(ribbons, kColumns, 0, 1);
}

RZMenuItemSprite* CharacterTags::createTagButton(const MstCharacterTagModel& tag) {
    RZMenuItemSprite* button = RZMenuItemSprite::create(createTag(tag, true));
    button->enableTapAnimation();
    button->setTapGuardEnabled(false);
    Sprite* shadow = safeCreateForCCSprite("character_detail_charatag_ribon_s_off.png");
    shadow->setAnchorPoint({0, 0});
    shadow->setVisible(false);
    // The order of 10 draws the shadow above the ribbon, and the tag is what setShadowVisible()
    // looks for.
    button->addChild(shadow, 10, kShadowTag);
    return button;
}

void CharacterTags::setShadowVisible(RZMenuItemSprite* button, bool isVisible) {
    // A button without such a shadow is left as it is.
    if (Node* shadow = button->getChildByTag(kShadowTag)) {
        shadow->setVisible(isVisible);
    }
}

Node* CharacterTags::createTagsForSkillDetailWithFrame(
    const std::vector<MstCharacterTagModel>& tags, int touchPriority) {
    constexpr Size kView{308, 116};
    Node* frame = UtilityForLayout::removeMargin(
        safeCreateForCCSprite("characterdetail_box_bg_tag.png"), 2, 3, 2, 3, false);
    frame->setAnchorPoint({0.5f, 1});
    // The large ribbons are used here. The grid may be higher than the view, which then scrolls it
    // with the touch priority the caller gives.
    Node* ribbons = createTags(tags, false);
    LTScrollView* view = UtilityForScroll::createScrollView(kView, ribbons);
    view->setTouchPriority(touchPriority);
    view->setAnchorPoint({0, 0});
    view->setPosition({10, 32});
    frame->addChild(view);
    UtilityForList::addVerticalScrollBar(frame, view, -1, {.rightInset = 5});
    return frame;
}
