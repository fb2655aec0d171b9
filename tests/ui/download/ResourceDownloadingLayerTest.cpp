/*
 * Checks the layer shown during a download: its percentage, the line that explains a long wait,
 * and the ways in which it ends. Each layer is put on a screen of its own, and time passes either
 * by running the phone or by handing seconds to update(). The end is counted through the callback
 * given to showDownloadComplete().
 */
#include "tests/kit/TestPhone.h"
#include "ui/download/ResourceDownloadingLayer.h"

#include <gmock/gmock.h>

#include "phone/Screen.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/initialize.h"

namespace {

struct DownloadingTest : FrameTest {
    ResourceDownloadingLayer* open(ResourceDownloadingLayer::Look look, int rewardCount = 0) {
        Screen* const screen = show(new Screen());
        auto* const layer = ResourceDownloadingLayer::create(look, rewardCount);
        screen->getBaseLayer()->addChild(layer);
        return layer;
    }
};

TEST_F(DownloadingTest, ShowsHowFarItIsAndWhyItTakesLong) {
    const std::string attention = rzresource::initialize::POPUP_TITLE_ATTENTION_WITH_RICE_MARK;
    const std::pair<ResourceDownloadingLayer::Look, const char*> looks[] = {
        {ResourceDownloadingLayer::LOOK_INITIAL, "initial"},
        {ResourceDownloadingLayer::LOOK_NORMAL, "normal"},
        {ResourceDownloadingLayer::LOOK_SELECT_LANGUAGE, "language"},
        {ResourceDownloadingLayer::LOOK_WITH_BONUS, "bonus"},
    };
    for (const auto& [look, name] : looks) {
        SCOPED_TRACE(name);
        ResourceDownloadingLayer* const layer = open(look);
        layer->setProgressPercentage(40);
        phone.run(1);
        this->look(std::string("downloading-") + name);
        EXPECT_TRUE(comesToShow("40%"));
        // Handing over the seconds saves running the phone for a minute: after 56 the line isn't
        // there yet, four more bring it.
        layer->update(56);
        EXPECT_FALSE(isShown(attention));
        layer->update(4);
        EXPECT_TRUE(comesToShow(attention, 0.5));
        // A tap just after the line has appeared leaves it there; two seconds later the same tap
        // takes it away.
        phone.tap(160, 240);
        EXPECT_TRUE(isShown(attention)) << "nobody has read it yet";
        phone.run(2);
        phone.tap(160, 240);
        EXPECT_FALSE(isShown(attention));
        // With a file there the line isn't to blame.
        layer->firstFileArrived();
        // That is over twice the wait that brought the line before.
        layer->update(125);
        EXPECT_FALSE(isShown(attention));
    }
}

TEST_F(DownloadingTest, HandsTheRewardOverOnce) {
    ResourceDownloadingLayer* const layer = open(ResourceDownloadingLayer::LOOK_WITH_BONUS, 3);
    int ends = 0;
    layer->setProgressPercentage(100);
    layer->showDownloadComplete(3, [&] { ++ends; });
    // Taps on for at most 30 seconds and stops at the first end. Dividing i by 10 lets ten rounds
    // share a picture name, so there are at most six pictures.
    for (int i = 0; i < 60 && ends == 0; ++i) {
        phone.run(0.5);
        look("downloading-reward-" + std::to_string(i / 10));
        phone.tap(160, 180);
    }
    // A late tap must not call the end a second time.
    phone.run(1);
    phone.tap(160, 180);
    EXPECT_EQ(ends, 1);
}

TEST_F(DownloadingTest, EndsAtOnceWithoutAReward) {
    int ends = 0;
    // The callback runs within the call, before any frame, although a count of 3 is given.
    open(ResourceDownloadingLayer::LOOK_NORMAL)->showDownloadComplete(3, [&] { ++ends; });
    EXPECT_EQ(ends, 1);
}

TEST_F(DownloadingTest, EndsByItselfWhenNothingIsLeftToGet) {
    ResourceDownloadingLayer* const layer = open(ResourceDownloadingLayer::LOOK_WITH_BONUS);
    int ends = 0;
    layer->setProgressPercentage(100);
    // With a count of 0 nobody taps: the end comes by itself, later than 8 seconds but within 20.
    layer->showDownloadComplete(0, [&] { ++ends; });
    phone.run(8);
    look("downloading-end");
    EXPECT_EQ(ends, 0);
    phone.run(12);
    EXPECT_EQ(ends, 1);
}

}  // namespace
