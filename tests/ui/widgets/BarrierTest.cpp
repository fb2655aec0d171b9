/*
 * Lays touch barriers over a screen and checks who gets fingers and the back key: what lies in a
 * barrier, what lies below it, or nobody. Buttons and popups write a word into one list when they
 * act, so the list shows both who was reached and in which order. Scroll lists are judged by their
 * offset before and after a move.
 */
#include <gmock/gmock.h>

#include "engine/Director.h"
#include "framework/ui/scroll/WNScrollView.h"
#include "phone/Screen.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "text/common.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItem.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

using lussetApp::ui::WNScrollView;
using testing::ElementsAre;

// What lies over a screen, and the fingers on it.
struct BarrierTest : testing::Test {
    BarrierTest() {
        runScreen(screen);
        stage.frames();
    }

    RZMenuItem* addButton(engine::Node* parent, const engine::Point& place, const char* event) {
        auto* const item = RZMenuItem::create([this, event] { events.emplace_back(event); });
        item->setContentSize({40, 40});
        item->setPosition(place);
        RZMenu* const menu = RZMenu::createWithItem(item);
        menu->setPosition({0, 0});
        // All test buttons have the same priority, so the difference comes from where they lie and
        // what covers them.
        menu->setTouchPriority(TouchPriority::LIST);
        parent->addChild(menu);
        return item;
    }
    RZTouchStopLayer* cover(int priority) {
        auto* const layer = RZTouchStopLayer::createTouchStopLayer(priority);
        screen->addLayerAboveAllFront(layer);
        return layer;
    }

    const SampleResources resources;
    // Members are built in this order, so the stage exists before the screen is made.
    Stage stage;
    RZNormalScene* const screen = new RZNormalScene;
    std::vector<std::string> events;
};

TEST_F(BarrierTest, isNeverBeforeWhatLiesInIt) {
    // The barrier's priority differs from those of its button and its popup, yet it must let both
    // have their touches.
    auto* const layer = cover(TouchPriority::ABOVE_ALL);
    addButton(layer, {50, 400}, "button");
    auto* const list = WNScrollView::create({100, 100}, {100, 300});
    list->setPosition({200, 50});
    list->buildScrollView();
    list->setTouchMode(engine::TouchMode::OneByOne);
    layer->addChild(list);
    Popup{.rows = {"Again?"}, .buttons = {Popup::ok([this] { events.emplace_back("popup"); })}}
        .showOver(*layer, TouchPriority::POPUP);
    stage.seconds(1);

    const auto ok = placeOf(rzresource::common::OK_STR);
    // The place is dereferenced below, so the test can't go on without it.
    ASSERT_TRUE(ok);
    // The popup is still open and takes this tap from the button; the same tap works once the
    // popup has been confirmed.
    stage.tap(50, 400);
    stage.tap(ok->x, ok->y);
    stage.seconds(1);
    EXPECT_THAT(events, ElementsAre("popup")) << "it lies over the button";
    stage.tap(50, 400);
    const float before = list->getScrollOffsetY();
    // The drag starts inside the list, which covers 200 to 300 across and 50 to 150 up.
    stage.touchBegan(250, 60);
    stage.touchMoved(250, 90);
    EXPECT_NE(list->getScrollOffsetY(), before);
    stage.touchEnded(250, 90);
    EXPECT_THAT(events, ElementsAre("popup", "button"));
}

// As the rows of a list that is still moving.
TEST_F(BarrierTest, coversWhatComesLateToWhatLiesBelow) {
    RZTouchStopLayer* const below = cover(TouchPriority::POPUP);
    addButton(cover(TouchPriority::POPUP), {50, 400}, "above");
    // These join the lower barrier after the upper one is in place. Being newer must not lift them
    // above it, neither under its button nor at the free spot.
    addButton(below, {50, 400}, "late");
    addButton(below, {50, 100}, "late");
    stage.tap(50, 400);
    stage.seconds(1);
    stage.tap(50, 100);
    EXPECT_THAT(events, ElementsAre("above"));
}

TEST_F(BarrierTest, keepsNothingWhileNobodySeesIt) {
    addButton(screen->getBaseLayer(), {50, 100}, "below");
    auto* const window = engine::Layer::create();
    // The barrier itself stays visible throughout; only its parent is hidden, and that must be
    // enough to open the way.
    window->addChild(RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP));
    screen->addLayerAboveAllFront(window);
    // Three taps, of which the middle one alone reaches the button.
    for (const bool isVisible : {true, false, true}) {
        window->setVisible(isVisible);
        stage.tap(50, 100);
        stage.seconds(1);
    }
    EXPECT_THAT(events, ElementsAre("below"));
}

TEST_F(BarrierTest, givesTheBackKeyToWhatLiesInIt) {
    auto* const layer = cover(TouchPriority::ABOVE_ALL);
    Popup{.rows = {"Again?"}, .buttons = {Popup::ok([this] { events.emplace_back("popup"); })}}
        .showOver(*layer, TouchPriority::POPUP);
    stage.seconds(1);
    // The key is meant to pass the barrier and trigger the popup's only button.
    engine::Director::instance().keyBackClicked();
    stage.seconds(1);
    EXPECT_THAT(events, ElementsAre("popup"));
}

TEST_F(BarrierTest, endsWhatFingersWereDoing) {
    RZMenuItem* const item = addButton(screen->getBaseLayer(), {50, 100}, "below");
    auto* const list = WNScrollView::create({100, 100}, {100, 300});
    list->setPosition({200, 50});
    list->buildScrollView();
    screen->getBaseLayer()->addChild(list);
    // Two fingers are down when the barrier comes: one holds the button, the other the list.
    stage.touchBegan(50, 100, 0);
    stage.touchBegan(250, 60, 1);
    EXPECT_TRUE(item->isSelected());
    engine::Node* const layer = cover(TouchPriority::POPUP);
    // The button is let go as the barrier is added, before another frame runs.
    EXPECT_FALSE(item->isSelected());
    const float before = list->getScrollOffsetY();
    stage.touchMoved(250, 90, 1);
    EXPECT_EQ(list->getScrollOffsetY(), before);
    // Lifting the fingers must not complete what the barrier has cut off, so no press is recorded.
    stage.touchEnded(250, 90, 1);
    stage.touchEnded(50, 100, 0);
    EXPECT_THAT(events, ElementsAre());

    // The next ones count again.
    layer->removeFromParent();
    stage.seconds(1);
    stage.tap(50, 100);
    EXPECT_THAT(events, ElementsAre("below"));
}

// What a finger opens as it lands may follow it.
TEST_F(BarrierTest, leavesTheFingerThatBringsIt) {
    struct Opener : engine::Layer {
        bool ccTouchBegan(engine::Touch*) override {
            // The barrier arrives while the touch is still being handed out. By returning true the
            // opener claims the finger, and must still be told of its end, unlike the fingers held
            // before a barrier comes from elsewhere.
            getParent()->addChild(RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP));
            return true;
        }
        void ccTouchEnded(engine::Touch*) override { ++ends; }
        int ends = 0;
    };
    auto* const opener = engine::make<Opener>();
    opener->setTouchMode(engine::TouchMode::OneByOne);
    opener->setTouchEnabled(true);
    screen->getBaseLayer()->addChild(opener);
    stage.tap(100, 100);
    EXPECT_EQ(opener->ends, 1);
}

}  // namespace
