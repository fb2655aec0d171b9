/*
 * Checks where a text label stays when its text, size or position changes, when it has a shadow,
 * and how font patterns and sizes lead to each other. The first two tests keep a Stage alive while
 * they work with labels; the last one needs only static lookups.
 */
#include <gtest/gtest.h>

#include "tests/kit/Stage.h"
#include "text/common.h"
#include "ui/label/RZLabelTTF.h"

namespace {

using engine::Point;
using engine::Rect;

TEST(RZLabelTTF, StaysAlignedInItsRectangle) {
    const Stage stage;
    const Rect rect{10, 20, 100, 30};
    RZLabelTTF* label = RZLabelTTF::createNormalFont("12", RZLabelTTF::FONT_PATTERN_12);
    // The position is the middle of the label, so half its width leads to the edge.
    const auto rightEdge = [label] {
        return label->getPositionX() + label->getContentSize().width / 2;
    };
    label->setAdjust(rect, RZLabelTTF::FONT_ALIGNMENT_RIGHT);
    // The rectangle ends at 10 + 100 = 110, and its middle height is 20 + 30 / 2 = 35.
    EXPECT_FLOAT_EQ(rightEdge(), 110);
    EXPECT_FLOAT_EQ(label->getPositionY(), 35);

    label->setString("123456");
    EXPECT_FLOAT_EQ(rightEdge(), 110);
    label->setFontSizeContainingShadow(16);
    EXPECT_FLOAT_EQ(rightEdge(), 110);
    label->setPosition({200, 100});
    // While adjusted, a new position moves the middle of the rectangle: 200 + 100 / 2 = 250,
    // however wide the text is.
    EXPECT_FLOAT_EQ(rightEdge(), 250);
    EXPECT_FLOAT_EQ(label->getPositionY(), 100);

    // From here on setPosition places the label itself, so the same point is read back.
    label->resetAdjust();
    label->setPosition({5, 5});
    EXPECT_EQ(label->getPosition(), (Point{5, 5}));
}

TEST(RZLabelTTF, HasAShadowUnlessItIsBlack) {
    const Stage stage;
    const auto hasShadow = [](RZLabelTTF::FONT_COLOR color) {
        // A shadow is a child of the label, so a label without children has none.
        return !RZLabelTTF::createWithColor(rzresource::common::CLOSE, RZLabelTTF::FONT_PATTERN_12,
                                            color)
                    ->getChildren()
                    .empty();
    };
    EXPECT_TRUE(hasShadow(RZLabelTTF::FONT_COLOR_PURPLE));
    EXPECT_FALSE(hasShadow(RZLabelTTF::FONT_COLOR_BLACK));
    // An arbitrary number such as 99 is treated like purple here, not like black.
    EXPECT_TRUE(hasShadow(RZLabelTTF::FONT_COLOR(99)));
}

TEST(RZLabelTTF, FindsPatternsBySize) {
    for (int pattern = 0; pattern < RZLabelTTF::FONT_PATTERN_NONE; ++pattern) {
        const int size = RZLabelTTF::getFontSizeWithPattern(RZLabelTTF::FONT_PATTERN(pattern));
        const RZLabelTTF::FONT_PATTERN found = RZLabelTTF::getFontPatternWithSize(size);
        // Patterns may share a size, so the one found need not be the one started from; only the
        // size has to agree.
        EXPECT_EQ(RZLabelTTF::getFontSizeWithPattern(found), size);
    }
    for (const int size : {6, 19, 20, 22}) {
        EXPECT_EQ(RZLabelTTF::getFontPatternWithSize(size), RZLabelTTF::FONT_PATTERN_NONE);
    }
    // A pattern below the range gives a fixed size of 21 instead of failing.
    EXPECT_EQ(RZLabelTTF::getFontSizeWithPattern(RZLabelTTF::FONT_PATTERN(-1)), 21);
}

}  // namespace
