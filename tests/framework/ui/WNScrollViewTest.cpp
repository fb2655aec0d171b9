/*
 * Plays touches on a scroll view and its scroll bar and checks offsets, container positions and
 * the order of listener calls. The container is 1000 points higher than the view, so a share of
 * 0.5 is an offset of 500, and a finger that goes up by 20 lowers the offset by 20. The container
 * stands at minus the offset, which makes a pull below the lower end a negative offset and a
 * positive position. The listener logs its calls as words, and its flags let a test refuse a move,
 * refuse the way back or remove the view within a call. The scroll bar's fixture builds on the
 * view's.
 */
#include "framework/ui/scroll/WNScrollView.h"

#include <gtest/gtest.h>

#include "engine/Sprite.h"
#include "framework/ui/scroll/WNScrollBar.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"

namespace lussetApp::ui {
namespace {

using Events = std::vector<std::string>;

struct ScrollListener : engine::Object, WNScrollEventListener {
    bool scrollViewTouchWillMove(engine::Touch*) override { return !holds; }
    void scrollViewDidScroll(WNScrollView*) override { ++scrolls; }
    void scrollViewTouchEnded(engine::Touch*) override {
        events.emplace_back("ended");
        // Takes the view out in the middle of its own call, when a test has set this.
        if (removed) {
            removed->removeFromParent();
        }
    }
    void scrollViewTouchForceCancelled() override { events.emplace_back("given up"); }
    void scrollViewSlideBegan(WNScrollView*) override { events.emplace_back("slides"); }
    void scrollViewSlideEnded(WNScrollView*) override { events.emplace_back("stands"); }
    // Counts the pull and, with staysBelow set, answers false, which leaves the container where
    // the finger let it go.
    bool scrollViewBounceUnderMinBegan(WNScrollView*) override {
        ++pulls;
        return !staysBelow;
    }

    bool holds = false;
    bool staysBelow = false;
    engine::Node* removed = nullptr;
    int scrolls = 0;
    int pulls = 0;
    Events events;
};

// 200 x 300 at (50, 100), with a container of 1300.
struct ScrollingView : testing::Test {
    ScrollingView() {
        view->setPosition({50, 100});
        view->buildScrollView();
        view->registerEventHandler(listener.get());
        scene->addChild(view);
        stage.frames();
    }
    // Leaves the finger down, so that a test can look at the view before it lifts or cancels the
    // touch itself.
    void drag(float from, float to) {
        stage.touchBegan(100, from);
        stage.touchMoved(100, to);
    }
    // Hands out the log and empties it, so each check sees what came since the last one.
    Events take() { return std::exchange(listener->events, {}); }

    Stage stage;
    engine::Scene* scene = stage.scene();
    engine::Ref<WNScrollView> view = WNScrollView::create({200, 300}, {200, 1300});
    engine::Ref<ScrollListener> listener = engine::Ref<ScrollListener>::adopt(new ScrollListener);
};

TEST_F(ScrollingView, SlidesOnOnlyAfterAFastFlick) {
    view->setScrollPerY(0.5f);
    // No frame passes between move and lift, so the way alone decides: 3 points are too few for a
    // slide and 4 are enough, in both directions.
    const struct {
        float way;
        bool slides;
    } kCases[] = {{3, false}, {-3, false}, {4, true}, {-4, true}};
    for (const auto& given : kCases) {
        drag(200, 200 + given.way);
        stage.touchEnded(100, 200 + given.way);
        EXPECT_EQ(view->isSliding(), given.slides) << given.way;
        stage.seconds(1);
    }
    take();
    view->setScrollPerY(0.5f);
    drag(200, 220);
    stage.touchEnded(100, 220);
    EXPECT_EQ(view->getScrollOffsetY(), 480);
    // It starts with 12 points a frame and loses half a point in each, a quarter when it is slow.
    stage.frames(2);
    // The first frame moves by 12 - 0.5 = 11.5 and the second by 11, which leads from 480 to
    // 457.5.
    EXPECT_FLOAT_EQ(view->getScrollOffsetY(), 480 - 11.5f - 11);
    stage.seconds(1);
    // The slide is announced before the end of the touch that caused it.
    EXPECT_EQ(take(), (Events{"slides", "ended", "stands"}));
}

// What lies below it can be tapped.
TEST_F(ScrollingView, TakesNoTouchWhileItIsHidden) {
    // The scene is hidden and not the view itself, so the view has to heed what it lies in.
    scene->setVisible(false);
    stage.tap(100, 200);
    scene->setVisible(true);
    EXPECT_EQ(take(), Events());
}

TEST_F(ScrollingView, SpringsBackUnlessAListenerIsAgainstIt) {
    // A view at its upper end counts as pulled.
    stage.tap(100, 200);
    stage.seconds(0.5f);
    EXPECT_EQ(take(), (Events{"slides", "ended", "stands"}));

    view->setScrollPerY(0);
    drag(200, 260);
    EXPECT_EQ(view->getScrollOffsetY(), -60);
    stage.touchEnded(100, 260);
    // Counting starts after the release, so these calls come from the way back, at least one for
    // each of the 5 frames. The container must still be above 0 then, as it may not jump home.
    listener->scrolls = 0;
    stage.frames(5);
    EXPECT_GE(listener->scrolls, 5);
    EXPECT_GT(view->getContainer()->getPositionY(), 0);
    stage.seconds(0.5f);
    EXPECT_EQ(view->getContainer()->getPositionY(), 0);

    listener->staysBelow = true;
    drag(200, 260);
    stage.touchEnded(100, 260);
    stage.seconds(0.5f);
    EXPECT_EQ(view->getContainer()->getPositionY(), 60);
}

TEST_F(ScrollingView, StopsASlideFarBeyondItsEnd) {
    view->setScrollPerY(0.25f);
    // The finger takes the offset from 250 to 10, and the speed of its 240 points carries the view
    // far past the end.
    drag(150, 390);
    stage.touchEnded(100, 390);
    float lowest = 0;
    for (int i = 0; i < 120; ++i) {
        stage.frames();
        lowest = std::min(lowest, view->getScrollOffsetY());
    }
    // Half the view, and at most what a frame adds to that.
    EXPECT_LT(lowest, -150);
    EXPECT_GT(lowest, -300);
    EXPECT_EQ(view->getContainer()->getPositionY(), 0);
    EXPECT_FALSE(view->isSliding());
}

TEST_F(ScrollingView, ComesBackAtOnceFromAnEndThatItMayNotPass) {
    view->setBounceEnabled(false);
    view->setOverScrollAllowed(false);
    view->setScrollPerY(0);
    const float end = view->getContainer()->getPosition().y;
    // The finger asks for 180 points below the end. After the release the container must be
    // exactly at the end again, and the next drag must move it at once by its full 10 points, with
    // nothing left over from the first.
    drag(200, 380);
    stage.touchEnded(100, 380);
    stage.frames(200);
    EXPECT_FLOAT_EQ(view->getContainer()->getPosition().y, end);
    drag(200, 190);
    EXPECT_FLOAT_EQ(view->getContainer()->getPosition().y, end - 10);
}

TEST_F(ScrollingView, FollowsTheLatestFinger) {
    view->setScrollPerY(0.5f);
    stage.touchBegan(100, 200, 1);
    stage.touchBegan(100, 250, 2);
    // The second finger takes over, and the first is reported as given up. From then on finger 1
    // moves nothing, while 10 points of finger 2 lead from 500 to 490.
    EXPECT_EQ(take(), Events{"given up"});
    stage.touchMoved(100, 300, 1);
    EXPECT_EQ(view->getScrollOffsetY(), 500);
    stage.touchMoved(100, 260, 2);
    EXPECT_EQ(view->getScrollOffsetY(), 490);

    // The listener now answers false when asked whether a touch will move the view, so 40 more
    // points change nothing.
    listener->holds = true;
    stage.touchMoved(100, 300, 2);
    EXPECT_EQ(view->getScrollOffsetY(), 490);
    stage.touchEnded(100, 300, 2);
    stage.touchEnded(100, 300, 1);
}

TEST_F(ScrollingView, GivesUpATouchThatItLoses) {
    for (const auto mode : {engine::TouchMode::OneByOne, engine::TouchMode::AllTouches}) {
        view->setTouchMode(mode);
        stage.touchBegan(100, 200);
        // Switched off with the finger down, the view must give the touch up. The later lift may
        // not be logged as an end, or "given up" wouldn't be the last entry.
        view->setTouchEnabled(false);
        view->setTouchEnabled(true);
        stage.touchEnded(100, 200);
        EXPECT_EQ(take().back(), "given up");
        stage.touchBegan(100, 200);
        EXPECT_TRUE(view->isTouched());
        stage.touchCancelled(100, 200);
        stage.seconds(1);
        take();
    }
}

TEST_F(ScrollingView, GoesWhereItWasSentLast) {
    EXPECT_TRUE(view->updateContainerPosition({0, 100}, true));
    stage.frames(5);
    // While it is on its way, a request without animation is turned down, but an animated one
    // replaces the target. Offset 200 wins, which is a container position of -200.
    EXPECT_FALSE(view->updateContainerPosition({0, 900}, false));
    EXPECT_TRUE(view->updateContainerPosition({0, 200}, true));
    EXPECT_TRUE(view->isMoving());
    // The finger is told, but moves nothing meanwhile.
    drag(200, 250);
    stage.touchEnded(100, 250);
    stage.seconds(0.5f);
    EXPECT_EQ(view->getContainer()->getPositionY(), -200);
    EXPECT_FALSE(view->isMoving());
}

TEST_F(ScrollingView, ScrollsAgainAfterItWasTakenOutOnItsWay) {
    // Both ways of setting the view in motion have to survive its removal: a request by code and a
    // flick.
    const std::pair<const char*, std::function<void()>> kMotions[] = {
        {"sent",
         [this] {
             view->updateContainerPosition({0, 500}, true);
         }},
        {"flicked",
         [this] {
             drag(200, 230);
             stage.touchEnded(100, 230);
         }},
    };
    for (const auto& [name, move] : kMotions) {
        view->setScrollPerY(0.7f);
        take();
        move();
        stage.frames(3);
        view->removeFromParent();
        // A slide cut off by the removal must still be told as ended, or a listener that pairs
        // both calls would wait for good.
        EXPECT_EQ(take().back(), "stands") << name;
        scene->addChild(view);
        stage.frames();
        const float offset = view->getScrollOffsetY();
        // Offset and container may not drift apart while the view is out of the scene; the drag of
        // 10 points then shows that no old motion holds it.
        EXPECT_EQ(view->getContainer()->getPositionY(), -offset) << name;
        drag(200, 210);
        EXPECT_EQ(view->getScrollOffsetY(), offset - 10) << name;
        stage.touchCancelled(100, 210);
    }
}

TEST_F(ScrollingView, TellsAPullOnlyBelowContentThatScrolls) {
    // 300 is the height of the view itself, so there is nothing to scroll. That pull is not told,
    // though the container comes back to 0 in both cases.
    for (const float height : {1300.0f, 300.0f}) {
        view->getContainer()->setContentSize({200, height});
        view->setScrollPerY(0);
        listener->pulls = 0;
        drag(200, 260);
        stage.touchEnded(100, 260);
        stage.seconds(0.5f);
        EXPECT_EQ(listener->pulls, height > 300) << height;
        EXPECT_EQ(view->getContainer()->getPositionY(), 0);
    }
}

TEST_F(ScrollingView, MayBeRemovedByItsListener) {
    const auto handle = view->weakHandle();
    listener->removed = view;
    view->setScrollPerY(0.5f);
    drag(200, 260);
    // Drops the fixture's own reference, so the removal during the touch can end the view's life.
    // Nothing may use view after this; the weak handle watches it without keeping it.
    view = nullptr;
    stage.touchEnded(100, 260);
    stage.frames(2);
    EXPECT_TRUE(handle.expired());
}

struct ScrollBar : ScrollingView {
    ScrollBar() {
        // The image has to exist before the sprite is made from it.
        paint("knob.png", 12, 40, {255, 0, 0, 255});
        knob = engine::Sprite::create("knob.png");
        bar = WNScrollBar::create(view, knob);
        bar->setTopMargin(10);
        bar->setBottomMargin(20);
        scene->addChild(bar);
    }
    engine::Sprite* knob;
    WNScrollBar* bar;
};

TEST_F(ScrollBar, FollowsTheViewAndCanBeDragged) {
    view->setScrollPerY(0.4f);
    EXPECT_EQ(bar->getPosition(), engine::Point(200, 128));
    bar->enableBarTouch(3);
    stage.touchBegan(207, 128);
    stage.touchMoved(207, 155);
    EXPECT_FLOAT_EQ(view->getScrollPerY(), 0.5f);
    stage.touchEnded(207, 155);
    stage.touchBegan(100, 155);
    stage.touchMoved(100, 165);
    EXPECT_FLOAT_EQ(view->getScrollPerY(), 0.49f);
    stage.touchEnded(100, 165);

    view->setScrollPerY(1);
    // Pulls the content beyond its upper end; the bar stays at its highest place.
    stage.touchBegan(100, 300);
    stage.touchMoved(100, 200);
    EXPECT_EQ(bar->getPositionY(), 290);
    stage.touchEnded(100, 200);
    EXPECT_EQ(WNScrollBar::create(view, nullptr), nullptr);
}

TEST_F(ScrollBar, LetsTheContentGoWithATouchThatItLoses) {
    bar->enableBarTouch(3);
    bar->enableAutoFadeOut(0.1f, 0.5f);
    view->setScrollPerY(0.5f);
    stage.touchBegan(207, bar->getPositionY());
    // The bar loses its touch while the finger is down and never hears of the lift. Were the touch
    // still counted as held, the knob would stay visible.
    bar->setTouchEnabled(false);
    stage.touchEnded(207, bar->getPositionY());
    bar->setTouchEnabled(true);
    stage.seconds(0.8f);
    EXPECT_EQ(knob->getOpacity(), 0);

    // It keeps this finger to itself, so the bar doesn't hear of it.
    view->setTouchMode(engine::TouchMode::OneByOne);
    drag(200, 220);
    EXPECT_EQ(view->getScrollOffsetY(), 480);
    stage.touchEnded(100, 220);
}

TEST_F(ScrollBar, FadesOutWhileNothingMoves) {
    bar->enableAutoFadeOut(0.1f, 0.5f);
    // Fully visible at 0.4 seconds and gone at 0.8 fits a wait of 0.5 and a fade of 0.1.
    stage.seconds(0.4f);
    EXPECT_EQ(knob->getOpacity(), 255);
    stage.seconds(0.4f);
    EXPECT_EQ(knob->getOpacity(), 0);
    // A finger on the view brings the knob back and keeps it visible, even when it rests longer
    // than the wait.
    stage.touchBegan(100, 200);
    stage.seconds(1);
    EXPECT_EQ(knob->getOpacity(), 255);
    stage.touchEnded(100, 200);
    stage.seconds(1.2f);
    EXPECT_EQ(knob->getOpacity(), 0);
}

}  // namespace
}  // namespace lussetApp::ui
