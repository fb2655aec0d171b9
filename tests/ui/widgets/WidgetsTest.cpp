/*
 * Tries the smaller widgets one by one: fades, pictures that take turns, growing sizes, tap areas
 * and masks. Most tests put red squares on the stage, let time pass or touch them, and compare
 * opacities, sizes, counts of calls or the colours of the drawn picture. The fixture keeps a
 * reference to each square from addSquare(), in the order they were made, and opacities() reads
 * them in that order.
 */
#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/Sprite.h"
#include "tests/kit/AnimationFile.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/FadeLayer.h"
#include "ui/widgets/GrayScaleSprite.h"
#include "ui/widgets/RZAlphaLayer.h"
#include "ui/widgets/RZContentSizeTo.h"
#include "ui/widgets/RZMaskLayer.h"
#include "ui/widgets/RZNodeAnimator.h"
#include "ui/widgets/TapNodeRectCallFuncLayer.h"

namespace {

using engine::ColorLayer;
using engine::Node;

struct WidgetsTest : testing::Test {
    ColorLayer* addSquare() {
        auto* square = ColorLayer::create(engine::Color4{255, 0, 0, 255}, {10, 10});
        squares.emplace_back(square);
        return square;
    }
    std::vector<int> opacities() const {
        std::vector<int> values;
        for (const auto& square : squares) {
            values.push_back(square->getOpacity());
        }
        return values;
    }

    Stage stage;
    engine::Scene* scene = stage.scene();
    // These references keep the squares alive when their parents let go of them. A test that wants
    // to see one freed has to clear the list first.
    std::vector<engine::Ref<ColorLayer>> squares;
};

TEST_F(WidgetsTest, AFadeLayerUncoversAndCoversTheScreen) {
    FadeLayer* layer = FadeLayer::create({0, 0, 0, 255});
    scene->addChild(layer);
    int calls = 0;
    const auto call = [&calls] { ++calls; };
    layer->start(call);
    stage.seconds(0.25f);
    // Half of the way from 255 to 0 after a quarter of a second, so a fade takes about half a
    // second unless setFadeTime() changes it.
    EXPECT_NEAR(layer->getOpacity(), 128, 10);
    EXPECT_FALSE(layer->isStop());
    stage.seconds(0.3f);
    EXPECT_EQ(layer->getOpacity(), 0);
    EXPECT_TRUE(layer->isStop());
    EXPECT_FALSE(layer->isVisible());

    layer->setFadeTime(0.1f);
    // Covers the screen first, calls back while it is fully covered, and then uncovers it again.
    // The two fades of 0.1 seconds fit into the 0.3 below.
    layer->endStart([&] {
        call();
        EXPECT_EQ(layer->getOpacity(), 255);
    });
    EXPECT_TRUE(layer->isVisible());
    stage.seconds(0.3f);
    EXPECT_EQ(layer->getOpacity(), 0);
    EXPECT_EQ(calls, 2);
}

TEST_F(WidgetsTest, TwoPicturesTakeTurns) {
    ColorLayer* first = addSquare();
    // The first square is made in a statement of its own, since the order in which arguments are
    // evaluated isn't fixed and opacities() depends on it.
    RZNodeAnimator* animator = RZNodeAnimator::createWithSprites(first, addSquare());
    scene->addChild(animator);
    animator->startAnimation();
    EXPECT_EQ(opacities(), (std::vector{255, 0}));
    stage.seconds(2.1f);  // a wait and a change
    EXPECT_EQ(opacities(), (std::vector{0, 255}));
    stage.seconds(2.1f);
    EXPECT_EQ(opacities(), (std::vector{255, 0}));

    // The same, moved by its owner.
    animator->stopAnimation();
    animator->startManualAnimation(0);
    // Started by hand, the animator doesn't follow the stage's time: three seconds change nothing.
    // Only the 21 updates of 0.1 below, 2.1 seconds in all, bring the next picture.
    stage.seconds(3);
    EXPECT_EQ(opacities(), (std::vector{255, 0}));
    for (int i = 0; i < 21; ++i) {
        animator->updateManualAnimation(0.1f);
    }
    EXPECT_EQ(opacities(), (std::vector{0, 255}));
}

TEST_F(WidgetsTest, ManyPicturesFollowEachOther) {
    // In a list in braces, the order is fixed.
    RZNodeAnimators* animators =
        RZNodeAnimators::createWithSprites({addSquare(), addSquare(), addSquare()});
    scene->addChild(animators);
    animators->startAnimation();
    for (const int shown : {0, 1, 2, 0}) {
        // Looks one second into each turn, when one picture is fully shown and the change hasn't
        // begun. The 1.05 seconds after it lead past the change.
        stage.seconds(1);
        std::vector<int> expected(3);
        expected[shown] = 255;
        EXPECT_EQ(opacities(), expected);
        stage.seconds(1.05f);
    }
    // A single one stays.
    RZNodeAnimators* single = RZNodeAnimators::createWithSprites({addSquare()});
    scene->addChild(single);
    single->startAnimation();
    stage.seconds(2);
    EXPECT_EQ(squares.back()->getOpacity(), 255);
}

TEST_F(WidgetsTest, APanelKeepsItsOwnAlphaWhenItFades) {
    RZAlphaLayer* layer = RZAlphaLayer::create({0, 0, 0, 115}, {10, 10});
    EXPECT_EQ(layer->getOpacity(), 115);
    // The opacity given is a share of the panel's own alpha: 115 * 128 / 255 is 57.7 and is cut to
    // 57.
    for (const auto& [given, shown] : {std::pair{255, 115}, {128, 57}, {0, 0}}) {
        layer->setOpacity(given);
        EXPECT_EQ(layer->getOpacity(), shown);
    }
}

TEST_F(WidgetsTest, SizesGrowOverTime) {
    ColorLayer* square = addSquare();
    square->setContentSize({50, 20});
    scene->addChild(square);
    square->runAction(RZContentSizeTo::create(1, {100, 100}));
    // Lets the action begin, so that the half second is counted from its start. Halfway from 50 to
    // 100 is 75, and from 20 to 100 it is 60.
    stage.frames();
    stage.seconds(0.5f);
    EXPECT_NEAR(square->getContentSize().width, 75, 2);
    EXPECT_NEAR(square->getContentSize().height, 60, 3);
    stage.seconds(0.6f);
    EXPECT_EQ(square->getContentSize(), (engine::Size{100, 100}));
}

TEST_F(WidgetsTest, ANodeOfNoMenuTakesTaps) {
    ColorLayer* square = addSquare();
    square->setPosition({100, 100});
    scene->addChild(square);
    int taps = 0;
    const auto count = [&taps] { ++taps; };
    scene->addChild(TapNodeRectCallFuncLayer::create(square, {10, 10}, -499, count));
    // Lies over the same square as the first, but the lower number is asked first. The layer at
    // -499 takes the tap, and so it counts once, not twice.
    scene->addChild(TapNodeRectCallFuncLayer::create(square, {10, 10}, -400, count, 0.1f));
    stage.tap(105, 105);
    stage.tap(115, 105);
    EXPECT_EQ(taps, 1);
    stage.touchBegan(105, 105);
    stage.touchMoved(150, 105);
    // Coming back over the square before the release doesn't make it a tap again.
    stage.touchMoved(105, 105);
    stage.touchEnded(105, 105);
    EXPECT_EQ(taps, 1) << "the finger had left";
    square->setVisible(false);
    stage.tap(105, 105);
    EXPECT_EQ(taps, 1);
    square->setVisible(true);

    // A finger that stays repeats the second one, and its release counts too.
    scene->getChildren().back()->setTag(1);
    auto* second = dynamic_cast<engine::Layer*>(scene->getChildByTag(1));
    // Puts the second layer before the first, so that the touches below reach the one that
    // repeats.
    second->setTouchPriority(-600);
    stage.touchBegan(105, 105);
    stage.seconds(0.76f);
    // Three calls came during the hold, and the release adds a fourth.
    EXPECT_EQ(taps, 4);
    stage.touchEnded(105, 105);
    EXPECT_EQ(taps, 5);

    // Not so one whose release it will never hear of.
    stage.touchBegan(105, 105);
    // Switched off in the middle of a press, the layer must stop repeating by itself, as the
    // release no longer reaches it.
    second->setTouchEnabled(false);
    stage.touchEnded(105, 105);
    stage.seconds(2);
    EXPECT_EQ(taps, 5);
}

TEST_F(WidgetsTest, ATapAreaEndsWithTheNodeThatHoldsIt) {
    ColorLayer* square = addSquare();
    square->addChild(TapNodeRectCallFuncLayer::create(square, {10, 10}, -499, [] {}));
    const WeakPointer<Node> held = square;
    scene->addChild(square);
    square->removeFromParent();
    // Gives up the fixture's own reference. If the tap layer, a child of the square, held the
    // square in return, neither would ever be freed.
    squares.clear();
    stage.frames();
    EXPECT_EQ(held.get(), nullptr);
}

TEST_F(WidgetsTest, AMaskShowsOnlyWhatLiesInIt) {
    Node* parent = Node::create();
    parent->setScale(2);
    RZMaskLayer* mask = RZMaskLayer::create({50, 50});
    mask->setPosition({10, 10});
    ColorLayer* square = addSquare();
    square->setContentSize({200, 200});
    mask->addChild(square);
    parent->addChild(mask);
    scene->addChild(parent);
    const auto picture = stage.picture();
    // Under a parent of twice the size, the mask reaches from 20 to 120 on the stage. The square
    // in it would go on to 420 if it weren't cut.
    EXPECT_EQ(colorAt(*picture, 25, 25), "ff0000");
    EXPECT_EQ(colorAt(*picture, 115, 115), "ff0000");
    EXPECT_EQ(colorAt(*picture, 125, 115), "000000");
    EXPECT_EQ(colorAt(*picture, 15, 25), "000000");
}

TEST_F(WidgetsTest, PicturesGoThroughMasksAndLoseTheirColours) {
    paint("red", 40, 40, {200, 0, 0, 255});
    // Opaque on its left half.
    paint("mask", 40, 40, [](engine::Point place) -> engine::Color4 {
        return {255, 255, 255, static_cast<uint8_t>(place.x < 0.5f ? 255 : 0)};
    });
    engine::Sprite* content = engine::Sprite::create("red");
    content->setPosition({10, 0});  // its upper half isn't on the mask: heights count downwards
    CCMask* masked = CCMask::create(engine::Sprite::create("mask"), content);
    masked->setPosition({10, 10});
    scene->addChild(masked);
    GrayScaleSprite* gray = GrayScaleSprite::create("red");
    gray->setPosition({50, 10});
    scene->addChild(gray);
    ColorBlendSprite* white = ColorBlendSprite::create("red");
    white->setPosition({90, 10});
    scene->addChild(white);
    stage.frames();
    const engine::Ref<engine::Image> picture = stage.picture();
    EXPECT_EQ(colorAt(*picture, 5, 15), "c80000");
    // On the right half, where the mask is transparent.
    EXPECT_EQ(colorAt(*picture, 15, 15), "000000");
    EXPECT_EQ(colorAt(*picture, 5, 5), "000000");
    // 3c is 60, three tenths of the red of 200: grey weighs the colours and doesn't take their
    // plain average.
    EXPECT_EQ(colorAt(*picture, 50, 10), "3c3c3c");
    EXPECT_EQ(colorAt(*picture, 90, 10), "ffffff");

    const DeviceStorage device;
    putPicture(device, "white.png", 40, 40, engine::kWhite);
    masked = CCMask::create(engine::Sprite::create("white.png"), engine::Sprite::create("red"));
    // Replaces the red content, so the white found below shows both the exchange and that the mask
    // was drawn again after the surface was lost.
    masked->changeObject(engine::Sprite::create("white.png"));
    masked->setPosition({10, 10});
    scene->addChild(masked);
    stage.loseSurface();
    engine::Director::instance().restoreSurface();
    EXPECT_EQ(colorAt(*stage.picture(), 5, 15), "ffffff") << "made anew";
    EXPECT_FALSE(CCMask::create(nullptr, content));
}

}  // namespace
