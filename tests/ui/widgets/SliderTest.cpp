/*
 * Holds the arrows of a slider for measured times and compares the values it reaches, with and
 * without limits, then reads the quantity of a popup row built around such a slider. show() puts a
 * new slider at 500 of 1000 on an empty scene, and hold() presses, waits and lets go.
 */
#include <gtest/gtest.h>

#include "engine/Sprite.h"
#include "tests/kit/Paint.h"
#include "tests/kit/StageTest.h"
#include "ui/widgets/RZSliderPopupItem.h"

namespace {

struct SliderTest : StageTest {
    RZSlider* show(bool hasLimits = false) {
        scene->removeAllChildren();
        RZSlider* slider = RZSlider::create(hasLimits);
        slider->setMaximumValue(1000);
        slider->setValue(500);
        slider->setPosition({20, 100});
        scene->addChild(slider);
        return slider;
    }
    // Holds the arrow for so many tenths of a second.
    static void hold(Stage& stage, float x, int ticks) {
        stage.touchBegan(x, 100 + 10);
        // The extra 0.02 seconds put the release safely past the last tenth, so that its step is
        // counted.
        stage.seconds(0.1f * static_cast<float>(ticks) + 0.02f);
        stage.touchEnded(x, 100 + 10);
        stage.seconds(1);
    }
};

TEST_F(SliderTest, CountsFasterWhileAnArrowIsHeld) {
    RZSlider* slider = show();
    // Five points inside the slider's left edge, which stands at 20. The other arrow is reached in
    // the same way from the right edge.
    const float left = 25;
    const float right = 20 + slider->getContentSize().width - 5;
    const struct {
        float x;
        int ticks;
        float value;
    } kCases[] = {
        {right, 0, 501},  {left, 0, 499},   {right, 5, 501}, {right, 6, 511},
        {right, 20, 651}, {right, 22, 694}, {left, 7, 479},
    };
    for (const auto& given : kCases) {
        slider->setValue(500);
        hold(stage, given.x, given.ticks);
        EXPECT_EQ(slider->getValue(), given.value) << given.ticks;
    }
    // A finger that is lost counts no further.
    slider->setValue(500);
    stage.touchBegan(right, 110);
    EXPECT_TRUE(slider->isTapping());
    stage.touchCancelled(right, 110);
    stage.seconds(2);
    EXPECT_EQ(slider->getValue(), 501);
    EXPECT_FALSE(slider->isTapping());
}

TEST_F(SliderTest, ObeysItsLimits) {
    for (const bool hasLimits : {false, true}) {
        RZSlider* slider = show(hasLimits);
        slider->setDecreaseEnabled(false);
        hold(stage, 25, 8);
        // Without limits the press itself still counts, but the hold goes no further; eight tenths
        // would otherwise lead to 469.
        EXPECT_EQ(slider->getValue(), hasLimits ? 500 : 499);
        slider->setValue(500);
        slider->setIncreaseDisabledValue(3);
        hold(stage, 20 + slider->getContentSize().width - 5, 6);
        EXPECT_EQ(slider->getValue(), hasLimits ? 504 : 511);
        slider->setEnabled(false);
        hold(stage, 25, 0);
        // A slider that is off ignores even the single step of a press, with limits or without.
        EXPECT_EQ(slider->getValue(), hasLimits ? 504 : 511);
    }
}

TEST_F(SliderTest, AsksForAQuantityInAPopup) {
    paintCoin("coin", 80);
    RZSliderPopupItem* item =
        RZSliderPopupItem::create(engine::Sprite::create("coin"), "航海のしおり",
                                  {.value = 5, .minimum = 1, .maximum = 40, .digits = 3});
    item->setPosition({20, 200});
    scene->addChild(item);
    stage.frames();
    EXPECT_TRUE(stage.picture()->saveToPng(picturePath("slider-row")));
    EXPECT_EQ(item->getSettingQuantity(), 5);
    item->getSlider()->setValue(99);
    // 99 is beyond the maximum of 40 and is cut down to it.
    EXPECT_EQ(item->getSettingQuantity(), 40);
}

}  // namespace
