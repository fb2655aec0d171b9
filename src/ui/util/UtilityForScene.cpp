/*
 * Makes the background, the dimming layer and the bar with running text that frame a screen. The
 * text overload only wraps its string in a label and hands it to the label overload, which builds
 * the bar and starts the endless movement.
 */
#include "ui/util/UtilityForScene.h"

#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using namespace engine;

namespace UtilityForScene {

Sprite* createBackGroundSprite(const std::string& fileName) {
    Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(fileName);
    sprite->setPosition(UtilityForKorvel::getGameWindowCenter());
    return sprite;
}

ColorLayer* createBlackBackground(float opacity) {
    // The share becomes a byte and is cut off, not rounded: 0.5 gives 127. Values outside 0 to 1
    // do not fit.
    return ColorLayer::create(Color4{0, 0, 0, static_cast<uint8_t>(opacity * 255)});
}

Sprite* createBottomInformationSprite(const std::string& text, const rzlayout::Layout* frame) {
    return createBottomInformationSprite(
        RZLabelTTF::createNormalFont(text, RZLabelTTF::FONT_PATTERN_12), frame);
}

Sprite* createBottomInformationSprite(RZLabelTTF* label, const rzlayout::Layout* frame) {
    constexpr Point kStart{25, 5};
    Sprite* bar = UtilityForLayout::createSpriteFromRZLayout(
        frame ? *frame : rzlayout::common::INFORMATION_FRAME);
    label->setAnchorPoint({0, 0});
    label->setPosition(kStart);
    bar->addChild(label);

    // The text stands, runs out to the left, and comes back from the right.
    const float width = label->getSizeContainShadow().width;
    const float right = width + Director::instance().getWindowSize().width;
    // With a text 200 wide and a window of 640, the label goes from 25 to -200 in 15 seconds,
    // jumps to 840 and is back at 25 a second later.
    label->runAction(RepeatForever::create(
        Sequence::create({Delay::create(1), MoveTo::create(15, {-width, kStart.y}),
                          MoveTo::create(0, {right, kStart.y}), MoveTo::create(1, kStart)})));
    return bar;
}

}  // namespace UtilityForScene
