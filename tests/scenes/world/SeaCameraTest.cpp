/*
 * Pins down with fixed numbers where the sea camera puts points on the screen and how things fade
 * with their distance.
 */
#include "scenes/world/SeaCamera.h"

#include <gtest/gtest.h>

TEST(SeaCameraTest, SeesTheShipBelowTheMiddleAndTheHorizonAbove) {
    const SeaCamera camera;
    const struct {
        engine::Point point;
        engine::Point seen;
    } cases[] = {{{0, 0}, {160, 195.3F}},
                 {{100, 0}, {200.8F, 195.3F}},
                 {{0, 300}, {160, 245.6F}},
                 {{0, 1000}, {160, 277.9F}}};
    // Distance is squeezed towards the horizon: 300 ahead moves a point by 50.3 on the screen, but
    // 1000 ahead by no more than 82.6.
    for (const auto& [point, seen] : cases) {
        EXPECT_TRUE(camera.look(point).isAhead);
        EXPECT_NEAR(camera.look(point).place.x, seen.x, 0.1);
        EXPECT_NEAR(camera.look(point).place.y, seen.y, 0.1);
    }
    EXPECT_FALSE(camera.look({0, -800}).isAhead);
}

TEST(SeaCameraTest, FadesFarAndNearThings) {
    EXPECT_EQ(SeaCamera::getOpacity(250), 180);
    EXPECT_EQ(SeaCamera::getOpacity(250, true), 255);
    EXPECT_EQ(SeaCamera::getOpacity(-10), 236);
    EXPECT_EQ(SeaCamera::getOpacity(100), 255);
    EXPECT_EQ(SeaCamera::getOpacity(274), 0);
    EXPECT_EQ(SeaCamera::getOpacity(-260), 0);
}
