/*
 * Plays small movies made of a list of picture names and a rate, and checks status, picture number
 * and colours on the stage as time passes. The fixture stores two pictures and flag.usm, which
 * names a third that doesn't exist, between them. At a rate of 10 a picture lasts a tenth of a
 * second, so the whole movie takes 0.3.
 */
#include <gtest/gtest.h>

#include "engine/Sprite.h"
#include "tests/kit/AnimationFile.h"
#include "tests/kit/Stage.h"
#include "ui/widgets/RZManaSpriteBatchNode.h"

namespace {

using Status = RZManaSprite::Status;

struct MovieTest : testing::Test {
    MovieTest() {
        putPicture(device, "1.png", 160, 240, {255, 0, 0});
        putPicture(device, "2.png", 160, 240, {0, 255, 0});
        device.put("assets/flag.usm",
                   R"({"rate": 10, "pictures": ["1.png", "gone.png", "2.png"]})");
    }

    // Passes on the null of a movie that can't be made, which the last test relies on.
    RZManaSprite* add(const std::string& name) {
        RZManaSprite* movie = RZManaSprite::create(name);
        if (movie) {
            movie->setPosition({160, 240});
            scene->addChild(movie);
        }
        return movie;
    }

    DeviceStorage device;
    Stage stage;
    engine::Scene* scene = stage.scene();
};

TEST_F(MovieTest, ItsPicturesFollowEachOtherToTheLast) {
    engine::Ref<RZManaSprite> movie = add("flag.usm");
    ASSERT_TRUE(movie);
    EXPECT_EQ(movie->getContentSize(), (engine::Size{160, 240})) << "a pixel is a point";
    EXPECT_EQ(movie->getStatus(), Status::Ready);
    stage.frames(1);
    EXPECT_EQ(movie->getStatus(), Status::Playing);
    // Centred on 160, 240 the movie reaches from 80, 120 to 240, 360. One point lies just inside
    // this corner, the other just outside.
    EXPECT_EQ(colorAt(*stage.picture(), 81, 121), "ff0000");
    EXPECT_EQ(colorAt(*stage.picture(), 79, 119), "000000");
    movie->pause(true);
    // The paused second doesn't count: 0.15 seconds of playing later it is at picture 1, not at
    // its end.
    stage.seconds(1);
    movie->pause(false);
    stage.seconds(0.15f);
    EXPECT_EQ(movie->getFrameNum(), 1);
    // Picture 1 is the one that is gone, so the red of picture 0 stays.
    EXPECT_EQ(colorAt(*stage.picture(), 81, 121), "ff0000") << "a missing picture";
    stage.seconds(0.1f);
    EXPECT_EQ(movie->getStatus(), Status::Playing);
    stage.seconds(0.1f);
    // 0.35 seconds have been played, more than the 0.3 it has. The last picture remains in view.
    EXPECT_EQ(movie->getStatus(), Status::Ended);
    EXPECT_EQ(colorAt(*stage.picture(), 81, 121), "00ff00");

    movie->setLoop(true);
    movie->start();
    stage.seconds(0.37f);
    EXPECT_EQ(movie->getStatus(), Status::Playing);
    // 0.37 seconds are one round of 0.3 and 0.07 of the next, which is picture 0 again.
    EXPECT_EQ(movie->getFrameNum(), 0);
    movie->stop();
    EXPECT_EQ(movie->getStatus(), Status::Ended);
}

TEST_F(MovieTest, PlaysInSeveralPlacesAtOnce) {
    auto* movie = RZManaSpriteBatchNode::create("flag.usm");
    scene->addChild(movie);
    movie->addPlace()->setPosition({80, 120});
    movie->addPlace()->setPosition({240, 120});
    // Far enough for the third picture, the green one, in both places.
    stage.seconds(0.25f);
    const engine::Ref<engine::Image> picture = stage.picture();
    EXPECT_EQ(colorAt(*picture, 80, 120), "00ff00");
    EXPECT_EQ(colorAt(*picture, 240, 120), "00ff00");
    EXPECT_EQ(colorAt(*picture, 160, 300), "000000");
    EXPECT_FALSE(RZManaSpriteBatchNode::create("gone.usm"));
}

TEST_F(MovieTest, WhatCannotBePlayedIsNone) {
    device.put("assets/none.usm", R"({"pictures": []})");
    // Here the first picture is missing, and there is no earlier one to stay in its place as in
    // flag.usm.
    device.put("assets/lost.usm", R"({"pictures": ["gone.png", "1.png"]})");
    device.put("assets/odd.usm", R"([{"pictures": 7}])");
    for (const char* name : {"", "gone.usm", "none.usm", "lost.usm", "odd.usm", "1.png"}) {
        EXPECT_FALSE(add(name)) << name;
    }
}

}  // namespace
