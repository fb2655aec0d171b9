/*
 * Checks where LTBorder puts the two pictures that fill the screen around the game's viewport,
 * first above and below it, then at its sides. A pair holds the upper or left picture first.
 */
#include "framework/platform/LTBorder.h"

#include <gtest/gtest.h>

namespace {

using engine::Rect;
using lussetBase::LTBorder;

TEST(LTBorderTest, putsPicturesNextToTheGame) {
    const engine::Size tall{640, 1136};
    const Rect viewport{0, 88, 640, 960};
    const engine::Size picture{640, 88};
    EXPECT_EQ(LTBorder::placeAboveAndBelow(tall, viewport, 0, picture, picture),
              (LTBorder::Pair{Rect(0, 1048, 640, 88), Rect(0, 0, 640, 88)}));
    // Shifted up by 20 pixels the lower picture has to grow.
    const auto shifted = LTBorder::placeAboveAndBelow(tall, viewport, 20, picture, picture);
    // Moved up by 20, the viewport spans 108 to 1068, so the upper picture starts at 1068 and the
    // lower one must reach from 0 to 108.
    EXPECT_EQ(shifted[0], Rect(0, 1068, 640, 88));
    EXPECT_FLOAT_EQ(shifted[1].maxY(), 108);
    EXPECT_FLOAT_EQ(shifted[1].height, 108);
    EXPECT_FLOAT_EQ(shifted[1].midX(), 320);

    // The picture doubles from 90 x 480 to 180 x 960, which fills both gaps: 0 to 180, and 820 to
    // 1000.
    const auto sides = LTBorder::placeAtSides({1000, 960}, {180, 0, 640, 960}, {90, 480});
    EXPECT_EQ(sides, (LTBorder::Pair{Rect(0, 0, 180, 960), Rect(820, 0, 180, 960)}));
}

}  // namespace
