/*
 * Plays taps, holds and lost fingers on menu items and compares the events that their actions
 * report. The fixture holds the clock, and wait() moves it together with the stage, so that rests
 * and long taps can be timed. Items made through add() each stand in a menu of their own. The
 * actions from tell() write into one list, which take() hands over and empties, so an expectation
 * sees only what came since the last one.
 */
#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/WeakPointer.h"
#include "framework/ui/scroll/WNScrollView.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItem.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

using Events = std::vector<std::string>;

// Frames and clocks go together.
struct MenuTest : testing::Test {
    MenuTest() { Clock::hold(1'000'000'000); }
    ~MenuTest() override { Clock::release(); }

    // Goes in steps of a sixtieth of a second: 0.25 makes 15 steps. The clock counts in
    // millionths, and 1'000'000 / 60 is cut to 16666, so wait(1) ends 40 millionths short of a
    // second.
    void wait(float seconds) {
        for (int i = 0; i < std::lround(seconds * 60); ++i) {
            Clock::advance(1'000'000 / 60);
            stage.frames();
        }
    }
    // The action keeps the pointer to the fixture and the one to the text, so both must outlive
    // the item. A string literal does.
    TapAction tell(const char* event) {
        return [this, event] { events.emplace_back(event); };
    }
    template <class Item>
    Item* add(Item* item, float x) {
        item->setContentSize({40, 40});
        item->setPosition({x, 100});
        RZMenu* menu = RZMenu::createWithItem(item);
        // With the menu at the origin, an item's position is also the place on the stage to tap.
        menu->setPosition({0, 0});
        scene->addChild(menu);
        return item;
    }
    RZMenuItemSprite* addSprite(float x) {
        paint("item.png", 80, 80, {255, 0, 0, 255});
        auto* item = add(RZMenuItemSprite::createWithFileName("item.png"), x);
        item->setCallback(tell("tap"));
        return item;
    }
    Events take() { return std::exchange(events, {}); }

    // The scene is taken from the stage, so the stage has to be declared first.
    Stage stage;
    engine::Scene* scene = stage.scene();
    Events events;
};

TEST_F(MenuTest, OneMenuAtATimeFollowsAFinger) {
    addSprite(50);
    addSprite(150)->setCallback(tell("other"));
    stage.touchBegan(50, 100, 1);
    stage.tap(150, 100);
    EXPECT_EQ(take(), Events());
    stage.touchEnded(50, 100, 1);
    stage.tap(150, 100);
    EXPECT_EQ(take(), (Events{"tap", "other"}));

    // A finger whose end never came.
    wait(1);
    stage.touchBegan(50, 100, 1);
    // For 3.1 seconds no end is heard of the first finger. By then its menu no longer keeps the
    // other one from being tapped.
    wait(3.1f);
    stage.tap(150, 100);
    EXPECT_EQ(take(), Events{"other"});
}

TEST_F(MenuTest, LongTapsTakeThePlaceOfTaps) {
    RZMenuItem* item = add(RZMenuItem::create(tell("tap")), 50);
    item->setBeganTapTarget(tell("began"));
    item->setEndTapTarget(tell("ended"));
    item->setLongTapTarget(tell("long"));
    RZMenuItemSprite* sprite = addSprite(150);
    sprite->setBeginTapTarget(tell("began"));
    sprite->setEndTapTarget(tell("ended"));
    sprite->setLongTapTarget(tell("long"));
    for (const float x : {50, 150}) {
        stage.touchBegan(x, 100);
        wait(0.1f);
        stage.touchEnded(x, 100);
        EXPECT_EQ(take(), (Events{"began", "ended", "tap"})) << x;
        // Lets the rest after the tap pass, or the next touch would be ignored.
        wait(2);
        stage.touchBegan(x, 100);
        wait(0.4f);
        stage.touchEnded(x, 100);
        // A hold of 0.4 seconds reports "long" and then neither "ended" nor "tap" on release,
        // while 0.1 seconds is still a plain tap.
        EXPECT_EQ(take(), (Events{"began", "long"})) << x;
    }
    // However long it is held, and whether taps are followed by a rest or not.
    for (const bool rests : {true, false}) {
        sprite->setTapGuardEnabled(rests);
        wait(2);
        stage.touchBegan(150, 100);
        wait(2);
        stage.touchEnded(150, 100);
        EXPECT_EQ(take(), (Events{"began", "long"})) << rests;
    }
    // The guard is still off from the loop's last turn. The tap right after a long one is complete
    // again.
    stage.tap(150, 100);
    EXPECT_EQ(take(), (Events{"began", "ended", "tap"}));
}

TEST_F(MenuTest, AnItemRestsAfterATap) {
    RZMenuItemSprite* item = addSprite(50);
    stage.tap(50, 100);
    stage.tap(50, 100);
    wait(0.9f);
    stage.tap(50, 100);
    EXPECT_EQ(take(), Events{"tap"});
    // Now 1.1 seconds after the first tap. The ignored tap at 0.9 didn't start the rest anew, or
    // this one would be lost too.
    wait(0.2f);
    stage.tap(50, 100);
    EXPECT_EQ(take(), Events{"tap"});

    // Also ends the rest that the last tap has just begun.
    item->setTapGuardEnabled(false);
    stage.tap(50, 100);
    stage.tap(50, 100);
    EXPECT_EQ(take(), (Events{"tap", "tap"}));
}

TEST_F(MenuTest, QuickTapsCanWaitAndKeepTheFooterStill) {
    addSprite(50)->setDelayQuickTap(true);
    wait(1);
    EXPECT_FALSE(RZCommonMenu::isLockTime());
    stage.tap(50, 100);
    EXPECT_EQ(take(), Events());
    EXPECT_TRUE(RZCommonMenu::isLockTime());
    wait(0.25f);
    EXPECT_EQ(take(), Events{"tap"});
    wait(1);
    EXPECT_FALSE(RZCommonMenu::isLockTime());
    stage.touchBegan(50, 100);
    // A press of 0.6 seconds isn't a quick tap, so it is reported on release without the delay.
    wait(0.6f);
    stage.touchEnded(50, 100);
    EXPECT_EQ(take(), Events{"tap"});
}

TEST_F(MenuTest, AWaitingTapIsDroppedWhenSomethingCoversItsScreen) {
    addSprite(50)->setDelayQuickTap(true);
    stage.tap(50, 100);
    // The layer comes while the tap is still waiting. Half a second is twice the time after which
    // the test above has its tap.
    scene->addChild(RZTouchStopLayer::createTouchStopLayer(-500));
    wait(0.5f);
    EXPECT_EQ(take(), Events());
}

TEST_F(MenuTest, AWaitingTapEndsWithItsScreen) {
    addSprite(50)->setDelayQuickTap(true);
    stage.tap(50, 100);
    engine::Director::instance().pushScene(engine::Scene::create());
    wait(0.5f);
    engine::Director::instance().popScene();
    // The tap must not be made up for when its scene is back.
    wait(0.5f);
    EXPECT_EQ(take(), Events());
}

TEST_F(MenuTest, ALongTapMayCloseWhatItsItemStandsOn) {
    WeakPointer<RZMenuItemSprite> item = addSprite(50);
    // Removes the menu that add() made, and with it the item whose action is still running. The
    // weak pointer then shows that nothing else kept the item.
    item->setLongTapTarget([&] { item->getParent()->removeFromParent(); });
    stage.touchBegan(50, 100);
    wait(1);
    EXPECT_EQ(item.get(), nullptr);
}

TEST_F(MenuTest, APressedItemStaysInItsPlace) {
    RZMenuItemSprite* item = addSprite(50);
    item->setAnchorPoint({0, 0});
    item->enableTapAnimation();
    for (int taps = 0; taps < 3; ++taps) {
        stage.tap(60, 110);
        wait(0.05f);
        // While it is animated, the item is placed by its middle: 50 + 40 / 2 and 100 + 40 / 2.
        // The next taps come before it is back and must not take this for its home.
        EXPECT_EQ(item->getPosition(), (engine::Point{70, 120}));
        // Without this, the second and third taps would fall into the rest after the first.
        item->setTapGuardEnabled(false);
    }
    wait(0.5f);
    EXPECT_EQ(item->getPosition(), (engine::Point{50, 100}));
    EXPECT_EQ(item->getAnchorPoint(), (engine::Point{0, 0}));
    EXPECT_EQ(item->getScale(), 1);
}

// As a button below a list does not, for those that scrolled out of it.
TEST_F(MenuTest, WhatAListCutsOffIsNotPressed) {
    auto* view = lussetApp::ui::WNScrollView::create({100, 50}, {100, 200});
    view->setStart(lussetApp::ui::WNScrollView::BOTTOM_LEFT);
    // Keeps the menu alive between leaving the scene and joining the list.
    const engine::Ref<engine::Node> menu = addSprite(50)->getParent();
    menu->removeFromParent();
    view->getContainer()->addChild(menu.get());
    view->buildScrollView();
    scene->addChild(view);
    stage.frames();
    stage.tap(50, 100);
    EXPECT_EQ(take(), Events());
    // Brings the item from height 100 down to 20, into the part of the list that is shown.
    view->setScrollOffsetY(80);
    stage.frames();
    stage.tap(50, 20);
    EXPECT_EQ(take(), Events{"tap"});
}

}  // namespace
