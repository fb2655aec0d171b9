/*
 * Checks that tapping goes on from the stored count, and that reaching 50 pays five jewels and
 * calls whoever waits for them.
 */
#include "ui/download/MinigameLayer.h"

#include <gtest/gtest.h>

#include "db/models/user/InitialDownloadModel.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

using MinigameTest = FrameTest;

TEST_F(MinigameTest, CountsOnAfterARestartAndPaysFiveJewels) {
    // Stored before the layer is created, which goes on from it: 47 and three taps make 50.
    InitialDownloadModel::updateTapCount(47);
    Screen* screen = show(new Screen);
    MinigameLayer* game = MinigameLayer::create();
    screen->getBaseLayer()->addChild(game);
    phone.run(0.1);
    int earned = 0;
    game->waitForJewels([&] { ++earned; });
    phone.run(0.5);
    look("minigame");
    for (int i = 0; i < 3; ++i) {
        phone.tap(100, 300);
    }
    EXPECT_EQ(game->getTapCount(), 50);
    EXPECT_EQ(InitialDownloadModel::getTapCount(), 50);
    EXPECT_EQ(InitialDownloadModel::getJewelCount(), 5);
    phone.run(1.5);
    EXPECT_EQ(earned, 1);
    look("minigame-highlight");
    // Ten taps more count up to 60 but add no jewels.
    for (int i = 0; i < 10; ++i) {
        phone.tap(100, 300);
    }
    EXPECT_EQ(InitialDownloadModel::getJewelCount(), 5);
    EXPECT_EQ(game->getTapCount(), 60);
}

}  // namespace
