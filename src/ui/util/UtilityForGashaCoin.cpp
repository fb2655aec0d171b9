/*
 * Makes the picture of a coin by its type, and a node that shows this coin with a quantity to its
 * right.
 */
#include "ui/util/UtilityForGashaCoin.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/ScreenGeometry.h"

engine::Sprite* UtilityForGashaCoin::createGashaCoinIcon(int type) {
    return type == 1 || type == 2 ? engine::Sprite::create(formatText("gasha_coin_%02d.png", type))
                                  : nullptr;
}

engine::Node* UtilityForGashaCoin::createCoinAndQuantityNode(int type, int quantity) {
    engine::Sprite* const coin = createGashaCoinIcon(type);
    RZLabelAtlas* const count = RZLabelAtlas::create("*" + std::to_string(quantity),
                                                     RZLabelAtlas::FONT_TYPE_NUMBER_SKILLBOOKS);
    // A negative quantity gives no node at all, while 0 is shown as "*0".
    if (!count || quantity < 0) {
        return nullptr;
    }
    // Kinds without a picture have their number alone.
    const engine::Size size =
        coin ? coin->getContentSize() : engine::Size{0, count->getContentSize().height};
    engine::Node* const node = engine::Node::create();
    if (coin) {
        coin->setPosition(UtilityForKorvel::getNodeCenter(size));
        node->addChild(coin);
    }
    // The number hangs by the middle of its left edge, so it starts where the coin ends: a coin 30
    // wide and a number 20 wide make a node 50 wide.
    count->setAnchorPoint({0, 0.5f});
    count->setPosition({size.width, size.height / 2});
    node->addChild(count);
    node->setContentSize({size.width + count->getContentSize().width, size.height});
    return node;
}
