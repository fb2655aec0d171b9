/*
 * Drives a 200 by 200 scroll view over 1000 of content with simulated touches and checks offsets,
 * container positions and the events its listener hears. The fixture puts the view at 50, 100 on a
 * stage; a test moves a finger, lets frames or seconds pass and then reads the view. Offset 800 is
 * the top of the content, 0 the bottom, and the container lies at minus the offset. Later tests
 * put a scroll bar, moving texts and a list with sliding rows on the same stage.
 */
#include <gtest/gtest.h>

#include "engine/ColorLayer.h"
#include "framework/ui/list/WNListView.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZScrollText.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZTouchScrollBar.h"
#include "ui/util/UtilityForList.h"

namespace {

using engine::Point;
using Events = std::vector<std::string>;

struct Listener : engine::Object, LTScrollEventListener {
    // False refuses the move, so setting holds keeps the content still under a moving finger.
    bool scrollViewTouchWillMove(engine::Touch*) override { return !holds; }
    void scrollViewSlideBegan(lussetApp::ui::WNScrollView*) override {
        events.emplace_back("slides");
    }
    void scrollViewSlideEnded(lussetApp::ui::WNScrollView*) override {
        events.emplace_back("stands");
    }
    void scrollViewTouchForceCancelled() override { events.emplace_back("cancelled"); }

    bool holds = false;
    Events events;
};

struct ScrollView : testing::Test {
    ScrollView() {
        view->setPosition({50, 100});
        view->buildScrollView();
        view->registerEventHandler(listener.get());
        scene->addChild(view);
        stage.frames();
    }
    // Along the y axis, in so many frames.
    void drag(float from, float to, int frames) {
        stage.touchBegan(100, from);
        for (int i = 1; i <= frames; ++i) {
            // Equal steps with a frame after each: 150 to 250 in 50 frames is 2 a frame. The
            // finger stays down at the end, so the caller has to lift it.
            stage.touchMoved(100, from + (to - from) * static_cast<float>(i) / frames);
            stage.frames();
        }
    }
    // Empties the log while reading it, so a check sees just what happened since the last one.
    Events take() { return std::exchange(listener->events, {}); }

    // The scene is taken from the stage while members are initialised in this order, so the stage
    // has to stay above it.
    Stage stage;
    engine::Scene* scene = stage.scene();
    engine::Ref<LTScrollView> view = LTScrollView::create({200, 200}, {200, 1000});
    engine::Ref<Listener> listener = engine::Ref<Listener>::adopt(new Listener);
};

TEST_F(ScrollView, FollowsTheFingerAndSlidesOn) {
    EXPECT_EQ(view->getScrollOffsetY(), 800);
    drag(150, 250, 50);
    EXPECT_FLOAT_EQ(view->getScrollOffsetY(), 700);
    // Resting takes the speed out of the finger, so letting go starts no slide.
    stage.frames(30);
    stage.touchEnded(100, 250);
    EXPECT_FALSE(view->isSliding());

    // 120 in six frames is 20 a frame, still there when the finger lifts. The finger alone brings
    // 700 down to 580, so what lies below 560 is due to the slide.
    drag(150, 270, 6);
    stage.touchEnded(100, 270);
    EXPECT_TRUE(view->isSliding());
    stage.seconds(2);
    EXPECT_LT(view->getScrollOffsetY(), 560);
    EXPECT_EQ(take(), (Events{"slides", "stands"}));

    listener->holds = true;
    const float offset = view->getScrollOffsetY();
    drag(150, 250, 5);
    EXPECT_FLOAT_EQ(view->getScrollOffsetY(), offset);
}

TEST_F(ScrollView, SpringsBackFromBeyondItsEnds) {
    // Pulls the content 100 past its end at 800; once released it has to settle at exactly 800.
    drag(250, 150, 50);
    EXPECT_FLOAT_EQ(view->getScrollOffsetY(), 900);
    stage.touchEnded(100, 150);
    stage.seconds(0.1f);
    // Caught on its way back, it does not jump.
    const float y = view->getContainer()->getPositionY();
    stage.touchBegan(100, 150);
    EXPECT_FLOAT_EQ(view->getContainer()->getPositionY(), y);
    stage.touchEnded(100, 150);
    stage.seconds(0.5f);
    EXPECT_FLOAT_EQ(view->getScrollOffsetY(), 800);
    EXPECT_FLOAT_EQ(view->getContainer()->getPositionY(), -800);
}

TEST_F(ScrollView, GivesUpAtASecondFinger) {
    stage.touchBegan(100, 150, 1);
    stage.touchBegan(120, 150, 2);
    EXPECT_EQ(take(), (Events{"slides", "cancelled"}));
    // The second finger has ended the scroll, so this move of 100 by the first one leaves the
    // offset alone.
    stage.touchMoved(100, 250, 1);
    EXPECT_FLOAT_EQ(view->getScrollOffsetY(), 800);
    stage.touchEnded(120, 150, 2);
    stage.touchEnded(100, 250, 1);
}

TEST_F(ScrollView, ForgetsAListenerThatIsGone) {
    // The view was given a plain pointer, so scrolling after this reference is dropped shows that
    // it no longer reaches for the listener. Half of the range of 800 is 400.
    listener = nullptr;
    view->setScrollPerY(0.5f);
    EXPECT_FLOAT_EQ(view->getScrollOffsetY(), 400);
}

TEST_F(ScrollView, HasABarThatCanBeDragged) {
    paint("common_scrollbar.png", 6, 600, {255, 255, 255, 255});
    paint("common_scrollbar_tab.png", 6, 80, {255, 0, 0, 255});
    RZTouchScrollBar* bar = UtilityForList::addVerticalScrollBar(scene, view);
    // The tab is 40 high and stays inside the view's 100 to 300.
    EXPECT_FLOAT_EQ(bar->getPositionY(), 280);
    const struct {
        float x;
        float y;
        float offset;
    } kCases[] = {{310, 200, 400}, {300, 90, 0}, {300, 315, 800}, {280, 200, 800}};
    // The tab's centre runs from 120 to 280, so y 200 is (200 - 120) / 160 = 0.5, which gives 400,
    // while 90 and 315 stop at the ends. The cases share one view: x 280 misses the bar and finds
    // the 800 left by the case before.
    for (const auto& given : kCases) {
        stage.tap(given.x, given.y);
        EXPECT_FLOAT_EQ(view->getScrollOffsetY(), given.offset) << given.x << " " << given.y;
    }
    view->setScrollPerY(0);
    EXPECT_FLOAT_EQ(bar->getPositionY(), 120);

    // What lies under a hidden one can be tapped.
    engine::Touch touch(0, {310, 280});
    EXPECT_TRUE(bar->ccTouchBegan(&touch));
    scene->setVisible(false);
    EXPECT_FALSE(bar->ccTouchBegan(&touch));
    scene->setVisible(true);
    // Content as large as the view leaves nothing to scroll, and once adjusted to that the bar
    // refuses touches.
    view->getContainer()->setContentSize({200, 200});
    bar->adjust();
    EXPECT_FALSE(bar->ccTouchBegan(&touch));

    // In a list it stands where the common layout has it.
    scene->removeAllChildren();
    auto* list = lussetApp::ui::WNListView::createVertical({200, 200});
    engine::Node* item = engine::Node::create();
    item->setContentSize({200, 1000});
    list->addItem(item);
    list->setPosition({50, 100});
    scene->addChild(list);
    bar = UtilityForList::addVerticalScrollBar(scene, list);
    EXPECT_EQ(bar->getPosition(), Point(260, 180));
    stage.tap(310, 200);
    EXPECT_FLOAT_EQ(list->getScrollView()->getScrollPerY(), 0.5f);
}

TEST_F(ScrollView, MovesTextsThatAreTooWide) {
    const OneLineText::Look look{.width = 100, .height = 20};
    RZSlideText* fits = RZSlideText::create("a", look);
    RZSlideText* moves = RZSlideText::create("いろはにほへとちりぬるをわか", look);
    scene->addChild(fits);
    scene->addChild(moves);
    EXPECT_FALSE(fits->isScroll());
    const engine::Node* label = moves->getChildren()[0];
    const float width = label->getContentSize().width;
    // In frames: 20 to slide in from the right at 5 a frame, 120 of standing, one for each unit
    // that sticks out of the box, and 120 of standing at the end.
    EXPECT_FLOAT_EQ(moves->getSequenceFrame(), 100 / 5 + 120 + (width - 100) + 120);

    moves->startInnerScheduler();
    stage.frames(11);
    EXPECT_NEAR(label->getPositionX(), 50, 5.1f);
    // Frame 71 falls into the first wait, which lasts from 20 to 140.
    stage.frames(60);
    EXPECT_EQ(label->getPositionX(), 0);
    // This leads to about frame width + 101, between the end of the scrolling at width + 40 and
    // the end of the sequence at width + 160, so the text's right end stands at the box's edge.
    stage.frames(static_cast<int>(width) + 30);
    EXPECT_FLOAT_EQ(label->getPositionX(), 100 - width);

    // One that comes back to the screen can start again.
    const engine::Ref<RZSlideText> kept = moves;
    scene->removeChild(moves);
    scene->addChild(moves);
    moves->startInnerScheduler();
    moves->gotoInitialWaitFrame();
    stage.frames();
    EXPECT_EQ(label->getPositionX(), 0);

    RZSlideText* longer =
        RZSlideText::create("いろはにほへとちりぬるをわかよたれそつねならむ", look);
    for (int calls = 0; calls < 2; ++calls) {
        RZSlideText::syncSequenceFrameForMultipleCall({moves, longer, fits});
        EXPECT_NEAR(moves->getSequenceFrame(), longer->getSequenceFrame(), 1);
    }
}

TEST_F(ScrollView, ShowsWideTextsWholeInABoxWithoutHeight) {
    // Counts the rows, half a point apart, in which something other than black was drawn. The
    // columns end at 150 because the narrower box is just 50 wide.
    const auto rowsWithLetters = [&](int width) {
        RZSlideText* text = RZSlideText::create("口口口口口口口口", {.width = width});
        text->setPosition({100, 300});
        scene->addChild(text);
        text->startInnerScheduler();
        text->gotoInitialWaitFrame();
        stage.frames(2);
        const engine::Ref<engine::Image> picture = stage.picture();
        text->removeFromParent();
        int rows = 0;
        for (float y = 290; y < 330; y += 0.5f) {
            bool isEmpty = true;
            for (float x = 100; x < 150; x += 0.5f) {
                isEmpty = isEmpty && colorAt(*picture, x, y) == "000000";
            }
            rows += isEmpty ? 0 : 1;
        }
        return rows;
    };
    const int whole = rowsWithLetters(300);
    // Without this, two empty pictures would pass as equal.
    EXPECT_GT(whole, 10);
    EXPECT_EQ(rowsWithLetters(50), whole);
}

TEST_F(ScrollView, TheRowsOfAListComeInOneAfterTheOther) {
    auto* list = lussetApp::ui::WNListView::createVertical({100, 200});
    std::vector<engine::Node*> rows;
    for (int i = 0; i < 8; ++i) {
        rows.push_back(engine::ColorLayer::create(engine::Color4{255, 0, 0, 255}, {100, 50}));
        list->addItem(rows.back());
    }
    scene->addChild(list);
    stage.frames();
    const float place = rows[0]->getPositionX();
    UtilityForList::setListViewSlidein(list);
    EXPECT_EQ(rows[0]->getPositionX(), place + 320);
    // Long enough for the first row to arrive but not the third, which shows the delay from row to
    // row.
    stage.seconds(0.13f);
    EXPECT_EQ(rows[0]->getPositionX(), place);
    EXPECT_GT(rows[2]->getPositionX(), place);
    stage.seconds(0.3f);
    // Those farther down, too, once they come into view.
    list->showItem(4, false);
    stage.seconds(0.5f);
    for (const engine::Node* row : rows) {
        EXPECT_EQ(row->getPositionX(), place);
    }
}

}  // namespace
