#include "ui/elements/Parts.h"

#include "engine/Sprite.h"
#include "ui/label/RZLabelAtlas.h"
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
    engine::Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(file);
    sprite->setPosition(place);
    parent.addChild(sprite, depth);
    return sprite;
}

RZMenu* addPictureButton(engine::Node& parent, const std::string& file, const engine::Point& place,
                         int depth, const TapAction& tap, int priority,
                         const engine::Point& anchor) {
    RZMenuItemSprite* const item = RZMenuItemSprite::createWithFileName(file);
    if (!item) {
        return nullptr;
    }
    item->setCallback(tap);
    item->enableTapAnimation();
    // It bounces about its middle.
    const engine::Size size = item->getContentSize();
    item->setPosition(
        place + engine::Point{(0.5f - anchor.x) * size.width, (0.5f - anchor.y) * size.height});
    RZMenu* const menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(priority);
    parent.addChild(menu, depth);
    return menu;
}

RZLabelAtlas* addNumber(engine::Node& parent, int fontType, const engine::Point& place, int depth) {
    RZLabelAtlas* number = RZLabelAtlas::create("", fontType);
    if (number) {
        number->setAnchorPoint({0.5f, 0.5f});
        number->setPosition(place);
        parent.addChild(number, depth);
    }
    return number;
}

void playOnce(std::vector<RZSSPlayer*>& players) {
    std::erase_if(players, [](RZSSPlayer* player) {
        player->next();
        const bool isOver = player->isEndOfAnimation();
        if (isOver) {
            player->removeFromParent();
        }
        return isOver;
    });
}
