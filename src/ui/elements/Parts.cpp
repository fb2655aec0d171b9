#include "ui/elements/Parts.h"

#include "engine/Sprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForLayout.h"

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

RZLabelAtlas* addNumber(engine::Node& parent, int fontType, const engine::Point& place, int depth) {
    RZLabelAtlas* number = RZLabelAtlas::create("", fontType);
    if (number) {
        number->setAnchorPoint({0.5f, 0.5f});
        number->setPosition(place);
        parent.addChild(number, depth);
    }
    return number;
}
