/*
 * Builds a row of a list out of a plate and the parts laid on it. init has to come first, since
 * the helpers hang their parts on m_background and take places from the content size it sets. A
 * deriving row then adds its parts and calls startTexts last, because only sliding texts added by
 * then are started. Taps aren't handled here; isOn lets the owner of the row find out which part
 * was hit.
 */
#include "ui/social/PlateRow.h"

#include "data/character/CharacterDataDetail.h"
#include "data/social/FriendData.h"
#include "engine/Sprite.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/MapGameBadge.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

bool PlateRow::init(const rzlayout::Layout& background, float topMargin) {
    return init(background.getRect().size(), background.getFilename(), topMargin);
}

bool PlateRow::init(const engine::Size& size, const std::string& fileName, float topMargin) {
    m_background = safeCreateForCCSprite(fileName);
    m_background->setAnchorPoint({0, 0});
    // The plate moves up by the margin, but the row's content size stays that of the plate: a
    // height of 80 with a margin of 10 covers y from 10 to 90. Parts are children of the plate and
    // move along, so they need no margin of their own.
    m_background->setPosition({0, topMargin});
    m_background->setContentSize(size);
    setContentSize(size);
    addChild(m_background);
    return true;
}

// A bounding box is in the parent's coordinates, so the screen place is converted to the parent's
// space and not to the part's own. Null counts as not hit; any other part must have a parent.
bool PlateRow::isOn(const Node* part, const Point& place) {
    return part && part->getBoundingBox().contains(part->getParent()->convertToNodeSpace(place));
}

Sprite* PlateRow::add(const rzlayout::Layout& picture) {
    Sprite* sprite = safeCreateForCCSprite(picture.getFilename());
    sprite->setPosition(picture.getCenterPoint(getContentSize()));
    m_background->addChild(sprite);
    return sprite;
}

void PlateRow::addText(const std::string& text, const rzlayout::Layout& layout) {
    // By how much the window is higher than the row: 480 and 80 give 400, which the label gets as
    // its offset.
    const float below = UtilityForKorvel::getWinSize().height - getContentSize().height;
    m_background->addChild(RZLabelTTF::createWithLayout(text, layout, {0, below}));
}

RZSlideText* PlateRow::addSliding(const std::string& text, const rzlayout::Layout& layout,
                                  bool isPlain) {
    auto look = OneLineText::Look::of(layout);
    look.isPlain = isPlain;
    RZSlideText* line = RZSlideText::create(text, look);
    line->setPosition(layout.getCenterPoint(getContentSize()));
    m_background->addChild(line);
    m_texts.push_back(line);
    return line;
}

void PlateRow::addTitle(const FriendData& player, const rzlayout::Layout& badge,
                        const rzlayout::Layout& title) {
    if (Node* sign = createMapGameBadge(player.mapGameLeague, player.mapGameRank, 0.68f)) {
        UtilityForKorvel::addChildAt(m_background, sign, badge.getCenterPoint(getContentSize()));
    }
    addSliding(player.title, title, false);
}

void PlateRow::addBounty(const std::string& bounty, const rzlayout::Layout& frame,
                         const rzlayout::Layout& text) {
    m_background->addChild(UtilityForLayout::createSpriteFromRZLayout(frame));
    m_background->addChild(RZLabelTTF::createWithLayout(bounty, text));
}

void PlateRow::startTexts() {
    RZSlideText::syncSequenceFrame(m_texts);
    for (RZSlideText* text : m_texts) {
        text->startInnerScheduler();
    }
}

RZCharacterIconSprite* PlateRow::addIcon(const FriendData& player, const rzlayout::Layout& layout) {
    RZCharacterIconSprite* icon =
        player.leader ? RZCharacterIconSprite::createNormalSizeWithLazyLoad(player.leader)
                      : UtilityForCharacter::createBlankNormalCharacterIconSprite();
    if (!icon) {
        return nullptr;
    }
    icon->setPosition(layout.getCenterPoint(getContentSize()));
    m_background->addChild(icon);
    if (player.leader) {
        icon->lazyLoad(RZCharacterIconSprite::LAZYLOAD_FRIENDS);
        icon->addPlusNumber();
    }
    return icon;
}
