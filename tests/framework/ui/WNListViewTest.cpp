/*
 * Checks layout, touches, scrolling and the lifetime of items in WNListView. Most tests call
 * fill(), which puts ten items into a list on the Stage's scene, then send touches or scroll and
 * let time pass in frames or seconds. ListListener writes down each event with the index of its
 * item, and its two flags steer how the list goes on. placeOf() turns an item's place into screen
 * coordinates, where the list reaches from 100 up to 400. Items 0, 1 and 2 fill a vertical list at
 * the start.
 */
#include "framework/ui/list/WNListView.h"

#include <gtest/gtest.h>

#include "tests/kit/Stage.h"

namespace lussetApp::ui {
namespace {

using engine::Node;
using engine::Rect;
using engine::Ref;
using engine::Size;
using engine::Touch;
using Events = std::vector<std::string>;

Node* box(float width, float height) {
    Node* node = Node::create();
    node->setContentSize({width, height});
    // Places must not depend on it.
    node->setAnchorPoint({0.5f, 0.5f});
    return node;
}

struct ListListener : engine::Object, WNListViewEventListener {
    void itemTouchBegan(WNListView*, WNListViewEventArgs* args) override {
        note("began", args);
        // Set in the arguments, this tells the list that the touch is dealt with, which silences
        // the later events except the long touch.
        args->handled = handlesAll;
    }
    // Returning false keeps the list from scrolling with the finger.
    bool itemTouchWillMove(WNListView*, WNListViewEventArgs*) override { return !holds; }
    void itemTouchMoved(WNListView*, WNListViewEventArgs* args) override { note("moved", args); }
    void itemTouchCancelled(WNListView*, WNListViewEventArgs* args) override {
        // The list can also give a touch up by itself. The arguments then carry no touch, and the
        // event gets another name.
        note(args->touch ? "cancelled" : "given up", args);
    }
    void itemTouchEnded(WNListView*, WNListViewEventArgs* args) override { note("ended", args); }
    void itemTouchSelected(WNListView*, WNListViewEventArgs* args) override {
        note("selected", args);
    }
    void itemLongTouched(WNListView*, WNListViewEventArgs* args) override {
        note("long", args);
        args->handled = true;
    }
    void note(const std::string& event, const WNListViewEventArgs* args) {
        events.push_back(event + " " + std::to_string(args->item->getIndex()));
    }

    bool holds = false;
    bool handlesAll = false;
    Events events;
};

struct ListView : testing::Test {
    // 200 x 300 at (0, 100), with ten items of 100.
    void fill(WNListView* newList) {
        list = newList;
        list->setPosition({0, 100});
        for (int i = 0; i < 10; ++i) {
            list->addItem(box(200, 100));
        }
        list->registerEventListener(listener.get());
        scene->addChild(list);
        // Lets the list lay out its items and pick those that belong in the scene.
        stage.frames();
    }
    // Hands over the events and empties the list, so every check starts afresh.
    Events take() { return std::exchange(listener->events, {}); }
    // Where the item is on the screen.
    Rect placeOf(unsigned index) const {
        const Rect inContainer = list->getItem(index)->getBoundingBox();
        return Rect(list->getListItemContainer()->convertToWorldSpace(inContainer.origin()),
                    inContainer.size());
    }

    Stage stage;
    engine::Scene* scene = stage.scene();
    WNListView* list = nullptr;
    Ref<ListListener> listener = Ref<ListListener>::adopt(new ListListener);
};

TEST_F(ListView, PlacesItemsInEveryLayout) {
    const Size view{100, 100};
    // Row is the gap between items above each other, column the gap between items side by side.
    const WNListView::Spaces spaces{.row = 10, .column = 4, .top = 5, .left = 7};
    // In the vertical case the first item hangs 5 below the top, so its lower edge is at -5 - 50 =
    // -55. The second follows after a gap of 10: -55 - 10 - 80 = -145. Horizontally the next item
    // starts at 7 + 100 + 4 = 111. Multi-column fills a row first, multi-row a column.
    const struct {
        WNListView* list;
        std::vector<Size> items;
        // Left empty where there is no place to check, as with zero columns.
        std::vector<Rect> places;
        Size content;
    } kCases[] = {
        {WNListView::createVertical(view),
         {{50, 50}, {60, 80}},
         {{7, -55, 50, 50}, {7, -145, 60, 80}},
         {100, 145}},
        {WNListView::createHorizontal(view),
         {{100, 20}, {100, 20}, {100, 20}},
         {{7, -25, 100, 20}, {111, -25, 100, 20}, {215, -25, 100, 20}},
         {315, 100}},
        {WNListView::createMultiColumn(view, 2),
         {{60, 40}, {60, 40}, {60, 40}},
         {{7, -45, 60, 40}, {71, -45, 60, 40}, {7, -95, 60, 40}},
         {131, 100}},
        {WNListView::createMultiRow(view, 2),
         {{60, 40}, {60, 40}, {60, 40}},
         {{7, -45, 60, 40}, {7, -95, 60, 40}, {71, -45, 60, 40}},
         {131, 100}},
        {WNListView::createMultiColumn(view, 0), {{60, 40}, {60, 40}}, {}, {100, 100}},
        {WNListView::createVertical(view), {}, {}, {100, 100}},
    };
    for (const auto& given : kCases) {
        given.list->setSpaces(spaces);
        for (const Size& size : given.items) {
            given.list->addItem(box(size.width, size.height));
        }
        for (unsigned i = 0; i < given.places.size(); ++i) {
            EXPECT_EQ(given.list->getItem(i)->getBoundingBox(), given.places[i]);
        }
        // The content is never smaller than the view: two rows need 5 + 40 + 10 + 40 = 95, but the
        // height is 100.
        EXPECT_EQ(given.list->getScrollView()->getContainer()->getContentSize(), given.content);
    }
}

TEST_F(ListView, TellsTapsFromDrags) {
    fill(WNListView::createVertical({200, 300}));
    // A tap may end up to 10 away on each axis, 10 included. So (110, 360) still counts although
    // it is about 14 away in a straight line, while 10.5 on one axis does not.
    const struct {
        float lastX;
        float lastY;
        bool isTap;
    } kCases[] = {{110, 360, true}, {110.5f, 350, false}, {100, 339.5f, false}, {90, 340, true}};
    for (const auto& given : kCases) {
        stage.touchBegan(100, 350);
        // What happens in between does not matter.
        stage.touchMoved(100, 300);
        stage.touchEnded(given.lastX, given.lastY);
        Events expected{"began 0", "moved 0", "ended 0"};
        if (given.isTap) {
            expected.emplace_back("selected 0");
        }
        EXPECT_EQ(take(), expected) << given.lastX << " " << given.lastY;
        // A selection soon after another is ignored, as the two quick taps below show, so each
        // round waits.
        stage.seconds(0.5f);
    }
    stage.tap(100, 250);
    stage.tap(100, 250);
    EXPECT_EQ(take(), (Events{"began 1", "ended 1", "selected 1", "began 1", "ended 1"}));
    stage.touchBegan(100, 250, 1);
    // This second finger lands at 90, below the list, and still makes the list give up the first
    // touch.
    stage.touchBegan(100, 90, 2);
    EXPECT_EQ(take(), (Events{"began 1", "given up 1"}));
}

TEST_F(ListView, KnowsLongTouchesAndHeldItems) {
    fill(WNListView::createVertical({200, 300}));
    list->setLongTouchInterval(0.25f);
    stage.touchBegan(100, 350);
    // Just past the interval of 0.25 set above.
    stage.seconds(0.3f);
    stage.touchEnded(100, 350);
    // It handled the long touch.
    EXPECT_EQ(take(), (Events{"began 0", "long 0"}));
    // Who has handled the beginning hears nothing else.
    listener->handlesAll = true;
    stage.touchBegan(100, 350);
    stage.seconds(0.3f);
    stage.touchEnded(100, 350);
    EXPECT_EQ(take(), (Events{"began 0", "long 0"}));
    listener->handlesAll = false;
    // Lets the pause after a touch run out before the next part.
    stage.seconds(0.5f);

    listener->holds = true;
    stage.touchBegan(100, 350);
    stage.touchMoved(100, 380);
    // The finger went up by 30, but the held item has not moved.
    EXPECT_EQ(placeOf(0).maxY(), 400);
    listener->holds = false;
    stage.touchMoved(100, 400);
    // Once let go, the list follows from the finger's last place, 380 to 400, and not from where
    // the touch began. That makes 20, not 50.
    EXPECT_EQ(placeOf(0).maxY(), 420);
    // Longer than the interval again, but a touch that has moved is no long touch. Nor is it a
    // tap, 50 away from its start.
    stage.seconds(0.3f);
    stage.touchEnded(100, 400);
    EXPECT_EQ(take(), (Events{"began 0", "moved 0", "moved 0", "ended 0"}));
}

TEST_F(ListView, KeepsOnlyNearItemsInTheScene) {
    fill(WNListView::createVertical({200, 300}));
    const auto isInScene = [&](unsigned index) {
        return list->getItem(index)->getNode()->getParent();
    };
    // Item 5 is out of sight but near enough to be kept ready. Item 8 is too far away.
    EXPECT_TRUE(isInScene(5));
    EXPECT_FALSE(isInScene(8));
    EXPECT_TRUE(list->showItem(7, true));
    stage.seconds(0.5f);
    // Items 7, 8 and 9 now fill the view exactly, which is as far as ten items can scroll.
    EXPECT_EQ(placeOf(7).maxY(), 400);
    EXPECT_TRUE(isInScene(8));
    EXPECT_FALSE(isInScene(0));
    // What is seen stays when the list grows.
    list->addItem(box(200, 100));
    EXPECT_EQ(placeOf(7).maxY(), 400);
    // There are eleven items now, so 10 is the last valid index.
    EXPECT_FALSE(list->showItem(11, false));
}

TEST_F(ListView, ReachesTheItemAlsoWhenItGrowsOnTheWay) {
    fill(WNListView::createVertical({200, 300}));
    list->showItem(6, true);
    // Stops partway through the animation, so that the item is added while the list is moving.
    stage.frames(6);
    const float before = placeOf(6).maxY();
    list->addItem(box(200, 100));
    // Growing must not make the picture jump, and the way still to go has to end at the right
    // place as well.
    EXPECT_FLOAT_EQ(placeOf(6).maxY(), before);
    stage.seconds(0.5f);
    EXPECT_EQ(placeOf(6).maxY(), 400);
}

TEST_F(ListView, ShowsItsEndWhenItGetsShorter) {
    fill(WNListView::createVertical({200, 300}));
    EXPECT_TRUE(list->showItem(7, false));
    for (int i = 0; i < 6; ++i) {
        // A plain 0 could also mean a null item pointer. 0u picks the call that takes an index.
        list->removeItem(0u);
    }
    stage.frames();
    // Four items are 400 high in a view of 300. The old offset lies beyond that, so the list has
    // to move back until item 3 rests on its lower edge.
    EXPECT_EQ(placeOf(3).minY(), 100) << "the last one, at the lower edge";
    list->clearListItem();
    for (int i = 0; i < 2; ++i) {
        list->addItem(box(200, 100));
    }
    stage.frames();
    // Two items are shorter than the view and hang from its upper edge.
    EXPECT_EQ(placeOf(0).maxY(), 400);
    EXPECT_TRUE(list->getItem(0)->getNode()->getParent());
}

TEST_F(ListView, MovesItemsOfALoopRound) {
    fill(WNListView::createHorizontal({200, 300}, true));
    WNScrollView* view = list->getScrollView();
    // Before the start of a loop comes its end: item 9 fills the 50 to the left of item 0.
    view->setScrollOffsetX(-50);
    EXPECT_EQ(placeOf(9).minX(), -150);
    EXPECT_EQ(placeOf(0).minX(), 50);
    // Once round, and some more.
    for (int i = 0; i < 30; ++i) {
        view->updateContainerPosition({view->getScrollOffsetX() - 100, 0}, false);
    }
    // 30 steps of 100 make 3000, and a round of ten items is 2000. The remaining 1000 are five
    // items, so item 5 stands where item 0 was.
    EXPECT_EQ(placeOf(5).minX(), 50);
    EXPECT_EQ(placeOf(4).minX(), -150);
    EXPECT_TRUE(list->showItem(4, false));
    EXPECT_EQ(placeOf(4).minX(), 0);
}

// Does away with something when it is touched.
struct Leaver : WNListViewItem {
    explicit Leaver(int what) : WNListViewItem(box(200, 100)), what(what) {}
    void itemTouchBegan(WNListView* list, Touch*) override { leave(0, list); }
    void itemTouchEnded(WNListView* list, Touch*) override { leave(1, list); }
    void itemTouchSelected(WNListView* list, Touch*) override { leave(2, list); }
    // The remainder of what picks the call and the quotient what has to go. For example, 7 gives 7
    // % 3 = 1 and 7 / 3 = 2: the list leaves its parent when the touch ends.
    void leave(int event, WNListView* list) {
        if (what % 3 != event) {
            return;
        }
        switch (what / 3) {
        case 0: list->removeItem(this); break;
        case 1: list->clearListItem(); break;
        case 2: list->removeFromParent(); break;
        case 3: list->getParent()->removeAllChildren(); break;
        }
    }
    const int what;
};

TEST_F(ListView, SurvivesItemsThatLeaveFromInsideTheirCalls) {
    for (int what = 0; what < 12; ++what) {
        fill(WNListView::createVertical({200, 300}));
        // Weak handles tell whether the objects are gone without keeping them alive.
        const auto listHandle = list->weakHandle();
        auto item = Ref<Leaver>::adopt(new Leaver(what));
        const auto itemHandle = item->weakHandle();
        list->clearListItem();
        list->addItem(item);
        // From here on the list alone keeps the item, so removing it inside its own call could
        // destroy it while its method still runs.
        item = nullptr;
        list->addItem(box(200, 100));
        stage.frames();
        stage.touchBegan(100, 350);
        // A move of 2 stays within a tap, so the selected event can come as well.
        stage.touchMoved(100, 352);
        stage.touchEnded(100, 352);
        stage.seconds(0.5f);
        EXPECT_TRUE(itemHandle.expired()) << what;
        // From 6 on the list itself is removed. Below that it loses items but must live on.
        EXPECT_EQ(listHandle.expired(), what >= 6) << what;
        // Clears away a list that is still there, so that the next round starts with an empty
        // scene.
        scene->removeAllChildren();
        stage.frames(2);
        EXPECT_TRUE(listHandle.expired()) << what;
    }
}

}  // namespace
}  // namespace lussetApp::ui
