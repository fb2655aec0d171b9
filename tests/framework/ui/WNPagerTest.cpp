/*
 * Drives a pager with pages 300 points wide by simulated fingers and by calls, and checks which
 * page it ends on, where that page stands and what the listener heard. show() puts a freshly
 * filled pager into the fixture's scene, and drag() plays a whole gesture on it. One listener
 * serves the pagers of a test, so its records add up until they are cleared. Motions take stage
 * time, which is why places are read after some frames or seconds.
 */
#include "framework/ui/list/WNPager.h"

#include <gtest/gtest.h>

#include "tests/kit/Stage.h"

namespace lussetApp::ui {
namespace {

// moving goes up when a slide begins and down when it ends, so 0 after a gesture means that both
// were told equally often.
struct PagerListener : engine::Object, WNPagerEventListener, WNScrollEventListener {
    void scrollViewSlideBegan(WNScrollView*) override { ++moving; }
    void scrollViewSlideEnded(WNScrollView*) override { --moving; }
    void pageIndexChanged(WNPager*, unsigned oldIndex, unsigned newIndex) override {
        changes.push_back(std::to_string(oldIndex) + " to " + std::to_string(newIndex));
    }
    void itemTouchBegan(WNListView*, WNListViewEventArgs*) override { ++touches; }

    std::vector<std::string> changes;
    int touches = 0;
    int moving = 0;
};

struct Pager : testing::Test {
    // The listener is registered after the pages went in, so nothing that filling may report gets
    // into its records. An earlier pager is taken out of the scene first.
    WNPager* show(int pages, bool isLoop) {
        scene->removeAllChildren();
        WNPager* pager = WNPager::create({300, 200}, isLoop);
        for (int i = 0; i < pages; ++i) {
            engine::Node* page = engine::Node::create();
            page->setContentSize({300, 200});
            EXPECT_TRUE(pager->addItem(page));
        }
        pager->registerEventListener(listener.get());
        pager->getListView()->getScrollView()->registerEventHandler(listener.get());
        scene->addChild(pager);
        stage.frames();
        return pager;
    }
    // The finger covers its way in one move, rests for the given frames and lifts. The half second
    // gives the page time to arrive.
    void drag(float way, int frames) {
        stage.touchBegan(150, 100);
        stage.touchMoved(150 + way, 100);
        stage.frames(frames);
        stage.touchEnded(150 + way, 100);
        stage.seconds(0.5f);
    }
    // World x of the page's left edge; 0 means that the page lies exactly in view.
    static float placeOf(const WNPager* pager, unsigned index) {
        const WNListView* list = pager->getListView();
        return list->getListItemContainer()
            ->convertToWorldSpace(list->getItem(index)->getBoundingBox().origin())
            .x;
    }

    Stage stage;
    engine::Scene* scene = stage.scene();
    engine::Ref<PagerListener> listener = engine::Ref<PagerListener>::adopt(new PagerListener);
};

TEST_F(Pager, TurnsPagesByFlicksAndLongDrags) {
    constexpr int kSlow = 20;
    constexpr int kFast = 5;
    // In 20 frames 90 points keep the page and 91 turn it; in 5 frames 9 keep it and 10 turn it. A
    // way to the left leads to the next page.
    const struct {
        bool isLoop;
        unsigned from;
        float way;
        int frames;
        unsigned to;
    } kCases[] = {
        {false, 1, -91, kSlow, 2}, {false, 1, -90, kSlow, 1}, {false, 1, 91, kSlow, 0},
        {false, 1, -10, kFast, 2}, {false, 1, -9, kFast, 1},  {false, 1, 10, kFast, 0},
        {false, 0, 200, kSlow, 0}, {true, 0, 200, kSlow, 2},  {false, 2, -200, kFast, 2},
        {true, 2, -200, kFast, 0},
    };
    for (const auto& given : kCases) {
        WNPager* pager = show(3, given.isLoop);
        EXPECT_TRUE(pager->setIndex(given.from, false));
        listener->changes.clear();
        drag(given.way, given.frames);
        EXPECT_EQ(pager->getIndex(), given.to) << given.from << " " << given.way;
        EXPECT_EQ(placeOf(pager, given.to), 0) << given.from << " " << given.way;
        EXPECT_EQ(listener->changes.size(), given.from != given.to);
        EXPECT_EQ(listener->moving, 0) << given.from << " " << given.way;
    }
    // The records are cleared in each round, so this is the last case alone, which wraps from the
    // last page to the first.
    EXPECT_EQ(listener->changes, std::vector<std::string>{"2 to 0"});
    EXPECT_GT(listener->touches, 0);
}

TEST_F(Pager, TurnsByIndex) {
    EXPECT_FALSE(show(0, false)->setIndex(0, false));
    WNPager* pager = show(3, false);
    EXPECT_FALSE(pager->setIndex(3, false));
    EXPECT_TRUE(pager->setIndex(2, true));
    EXPECT_TRUE(pager->setIndex(1, true));
    // Asking for the current page succeeds, but tells the listener nothing.
    EXPECT_TRUE(pager->setIndex(1, true));
    EXPECT_EQ(listener->changes, (std::vector<std::string>{"0 to 2", "2 to 1"}));
    stage.seconds(0.5f);
    EXPECT_EQ(placeOf(pager, 1), 0);
    engine::Node* page = engine::Node::create();
    page->setContentSize({300, 200});
    pager->addItem(page);
    EXPECT_EQ(placeOf(pager, 1), 0);

    pager->setDoFlickPaging(false);
    drag(-200, 5);
    EXPECT_EQ(pager->getIndex(), 1);
    EXPECT_EQ(placeOf(pager, 1), 0);
}

TEST_F(Pager, ShowsItsLastPageWhenItIsFilledAnewWithLess) {
    WNPager* pager = show(8, false);
    for (const int pages : {8, 3}) {
        // Both rounds start from page 7. Filled with 8 pages again, the pager must still be there,
        // so the index may not be cut while it is empty; with 3 pages it becomes 2.
        EXPECT_TRUE(pager->setIndex(std::min(7, pages + 4), false));
        pager->getListView()->clearListItem();
        for (int i = 0; i < pages; ++i) {
            engine::Node* page = engine::Node::create();
            page->setContentSize({300, 200});
            pager->addItem(page);
        }
        stage.frames();
        EXPECT_EQ(pager->getIndex(), pages - 1);
        EXPECT_EQ(placeOf(pager, pages - 1), 0);
    }
}

TEST_F(Pager, TurnsOnWhileItStillMoves) {
    for (const bool isLoop : {false, true}) {
        WNPager* pager = show(4, isLoop);
        // Each flick comes 3 frames after the one before and still counts from the page that one
        // led to: 0, 1, 2, 3.
        for (int i = 0; i < 3; ++i) {
            stage.touchBegan(150, 100);
            stage.touchMoved(100, 100);
            stage.frames(3);
            stage.touchEnded(100, 100);
            stage.frames(3);
        }
        stage.seconds(0.5f);
        EXPECT_EQ(pager->getIndex(), 3);
        EXPECT_EQ(placeOf(pager, 3), 0);
    }
}

}  // namespace
}  // namespace lussetApp::ui
