/*
 * Creates small parts of a screen, places them and adds them to a parent; the pointer returned is
 * for changing them later. Animations don't run by themselves: addAnimation() stops them, and the
 * caller moves them with next() or playOnce() and can ask isAtMark() about the frame shown.
 */
#include "ui/elements/Parts.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

RZSSPlayer* addAnimation(engine::Node& parent, const std::string& file, int loop,
                         const engine::Point& place, int depth,
                         const RZSSTextureChangeData& changes) {
    RZSSPlayer* player = RZSSPlayer::create(file, loop, changes);
    if (player) {
        player->stop();
        player->setPosition(place);
        parent.addChild(player, depth);
    }
    return player;
}

engine::Sprite* addPicture(engine::Node& parent, const std::string& file,
                           const engine::Point& place, int depth) {
    // Five arguments pick the overload below, which takes both anchor and depth.
    return addPicture(parent, file, place, {0.5f, 0.5f}, depth);
}

engine::Sprite* addPicture(engine::Node& parent, const std::string& file,
                           const engine::Point& place, const engine::Point& anchor, int depth) {
    engine::Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(file);
    sprite->setAnchorPoint(anchor);
    sprite->setPosition(place);
    parent.addChild(sprite, depth);
    return sprite;
}

RZLabelTTF* addText(engine::Node& parent, const std::string& words, const engine::Point& place,
                    const engine::Point& anchor, FontCodes::FONT_PATTERN pattern,
                    FontCodes::FONT_COLOR color) {
    RZLabelTTF* const label = RZLabelTTF::createWithColor(words, pattern, color);
    label->setAnchorPoint(anchor);
    label->setPosition(place);
    parent.addChild(label);
    return label;
}

RZMenu* addPictureButton(engine::Node& parent, const std::string& file, const engine::Point& place,
                         int depth, const TapAction& tap, int priority,
                         const engine::Point& anchor) {
    RZMenuItemSprite* const item = RZMenuItemSprite::createWithFileName(file);
    item->setCallback(tap);
    item->enableTapAnimation();
    // The button bounces about its middle.
    const engine::Size size = item->getContentSize();
    // The item is placed by its middle, so the anchor is turned into a shift: with a picture of 80
    // by 40 and the anchor {0, 0}, the middle goes 40 to the right and 20 up from the place.
    item->setPosition(
        place + engine::Point{(0.5f - anchor.x) * size.width, (0.5f - anchor.y) * size.height});
    RZMenu* const menu = RZMenu::createWithItem(item);
    // At the parent's origin, so that the item's position counts in the parent's coordinates.
    menu->setPosition({0, 0});
    menu->setTouchPriority(priority);
    parent.addChild(menu, depth);
    return menu;
}

RZLabelAtlas* addNumber(engine::Node& parent, const std::string& digits, int fontType,
                        const engine::Point& place, const engine::Point& anchor) {
    RZLabelAtlas* const number = RZLabelAtlas::create(digits, fontType);
    number->setAnchorPoint(anchor);
    number->setPosition(place);
    parent.addChild(number);
    return number;
}

RZLabelAtlas* addNumber(engine::Node& parent, int fontType, const engine::Point& place, int depth) {
    RZLabelAtlas* const number = addNumber(parent, "", fontType, place);
    if (number) {
        // The other overload adds the number without a depth, so it is set afterwards.
        number->setZOrder(depth);
    }
    return number;
}

bool isAtMark(const RZSSPlayer& player, std::string_view beginning) {
    // A player without marks gives false; an empty beginning fits any mark. "hit" fits "hit_2" but
    // not "a_hit".
    return std::ranges::any_of(player.getUserData(), [beginning](const std::string& mark) {
        return mark.starts_with(beginning);
    });
}

void playOnce(std::vector<RZSSPlayer*>& players) {
    // The step comes before the test, so a player goes in the same call that brings it to its end,
    // and its pointer leaves the list with it. The list must not hold null, which addAnimation()
    // can return.
    std::erase_if(players, [](RZSSPlayer* player) {
        player->next();
        const bool isOver = player->isEndOfAnimation();
        if (isOver) {
            player->removeFromParent();
        }
        return isOver;
    });
}
