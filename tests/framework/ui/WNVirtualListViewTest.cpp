/*
 * Checks a list that fills a few holders with the items in view and asks its listener for the
 * content of each. show() creates the list in the scene, makes sure that nothing is requested
 * before start(), and then starts it. The listener logs requested indices and touch events
 * separately, and taking a log empties it, so each check covers what is new. The upper edge of a
 * list 260 points high is at 140 + 260 = 400, from which the touch positions below are measured.
 * Item positions count downwards from 0 at the top of the content.
 */
#include "framework/ui/list/WNVirtualListView.h"

#include <gtest/gtest.h>

#include "tests/kit/Stage.h"

namespace lussetApp::ui {
namespace {

using engine::Node;
using engine::Size;
using Events = std::vector<std::string>;
using Args = WNVirtualListViewEventArgs;

struct VirtualListListener : engine::Object, WNVirtualListViewEventListener {
    // The holder must carry the item's index as its tag by the time of this call; other tests find
    // items by it.
    void reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) override {
        shown.push_back(index);
        EXPECT_EQ(holder->getTag(), index);
    }
    void itemTouchBegan(WNVirtualListView* view, Args* args) override {
        note("began", args);
        // Answers through the arguments: a handled touch brings no long touch, end or selection
        // afterwards.
        args->handled = handles;
    }
    void itemTouchCancelled(WNVirtualListView*, Args* args) override { note("cancelled", args); }
    void itemTouchEnded(WNVirtualListView*, Args* args) override { note("ended", args); }
    void itemTouchSelected(WNVirtualListView* view, Args* args) override {
        note("selected", args);
        if (leaves) {
            // Removes the list itself, while it is still in the middle of this call.
            view->getParent()->removeAllChildren();
        }
    }
    void itemLongTouched(WNVirtualListView*, Args* args) override {
        note("long", args);
        // The place where the finger went down, fixed here, so a test that expects a long touch
        // has to press at this point.
        EXPECT_EQ(args->touch->getStartLocation(), engine::Point(100, 350));
    }
    void itemOutTouchBegan(WNVirtualListView*, engine::Touch*) override {
        events.emplace_back("beside");
    }
    void itemOutTouchEnded(WNVirtualListView*, engine::Touch*) override {
        events.emplace_back("beside ended");
    }
    void note(const std::string& event, const Args* args) {
        events.push_back(event + " " + std::to_string(args->itemIndex));
    }

    bool handles = false;
    bool leaves = false;
    std::vector<unsigned> shown;
    Events events;
};

using Indices = std::vector<unsigned>;

struct VirtualListView : testing::Test {
    WNVirtualListView* show(const WNVirtualListViewLayoutParam& param, unsigned holders,
                            const Size& size = {200, 260}) {
        scene->removeAllChildren();
        listener->shown.clear();
        auto* list = WNVirtualListView::create(size, holders, param, listener.get());
        list->setPosition({0, 140});
        scene->addChild(list);
        EXPECT_EQ(takeShown(), Indices());
        list->start();
        return list;
    }
    // Rows are as wide as the list and 88 high, so 260 points show two whole rows and most of a
    // third.
    static WNVirtualListViewLayoutParam rows(unsigned count) {
        WNVirtualListViewLayoutParam param;
        param.direction = WNScrollView::VERTICAL;
        param.itemSize = {200, 88};
        param.itemCount = count;
        return param;
    }
    Indices takeShown() { return std::exchange(listener->shown, {}); }
    Events take() { return std::exchange(listener->events, {}); }

    Stage stage;
    engine::Scene* scene = stage.scene();
    engine::Ref<VirtualListListener> listener =
        engine::Ref<VirtualListListener>::adopt(new VirtualListListener);
};

TEST_F(VirtualListView, FillsEachItemOnceWhenItComesIntoView) {
    auto* list = show(rows(10000), 5);
    WNScrollView* view = list->getScrollView();
    EXPECT_EQ(view->getContainer()->getContentSize().height, 880000);
    EXPECT_EQ(takeShown(), (Indices{0, 1, 2}));
    // The window now reaches 340 points down, into row 3, which starts at 264. The next 20 points
    // reach row 4 at 352, and row 0, which ends at 88, leaves. Going back by 100 asks for row 0
    // alone, since 1 and 2 never left.
    view->setScrollOffsetY(view->getScrollOffsetY() - 80);
    EXPECT_EQ(takeShown(), Indices{3});
    view->setScrollOffsetY(view->getScrollOffsetY() - 20);
    EXPECT_EQ(takeShown(), Indices{4});
    view->setScrollOffsetY(view->getScrollOffsetY() + 100);
    EXPECT_EQ(takeShown(), Indices{0});

    list->showItem(5000);
    // The one above touches the edge.
    EXPECT_EQ(takeShown(), (Indices{4999, 5000, 5001, 5002}));
    // The point is in world coordinates, one below the upper edge. A point outside the list has no
    // item.
    EXPECT_EQ(list->getTouchedItemIndex({100, 399}), 5000);
    EXPECT_EQ(list->getTouchedItemIndex({100, 500}), WNVirtualListView::INVALID_ITEM_INDEX);
    // The last row can't reach the upper edge, as the content ends with it, so the list stops at
    // offset 0.
    list->showItem(9999, true);
    stage.seconds(0.5f);
    EXPECT_EQ(view->getScrollOffsetY(), 0);
    EXPECT_EQ(takeShown().back(), 9999u);
    // One past the last index is ignored.
    list->showItem(10000);
    EXPECT_EQ(takeShown(), Indices());
}

TEST_F(VirtualListView, AsksForNoRowsOnceItIsTakenAway) {
    auto* list = show(rows(10), 5);
    // It springs back from beyond its upper end.
    stage.touchBegan(100, 390);
    stage.touchMoved(100, 240);
    stage.touchEnded(100, 240);
    stage.frames();
    takeShown();
    // Keeps the list alive outside the scene, so that a motion left running could still ask for
    // rows.
    const engine::Ref<Node> kept = list;
    list->removeFromParent();
    EXPECT_EQ(takeShown(), Indices());
    // It may come back.
    scene->addChild(list);
    stage.frames();
    // Row 0 is at the upper edge again, so the pull of 150 points did not survive the removal.
    EXPECT_EQ(list->getTouchedItemIndex({100, 399}), 0);
}

TEST_F(VirtualListView, HasAHolderForEachItemInView) {
    // Too few would be shared, and without any there is nothing to fill.
    auto* list = show(rows(10), 1);
    EXPECT_EQ(takeShown(), (Indices{0, 1, 2}));
    for (int y : {399, 300, 200}) {
        // Integer division gives the row: 0 / 88 = 0, 99 / 88 = 1 and 199 / 88 = 2.
        EXPECT_EQ(list->getTouchedItemIndex({100, static_cast<float>(y)}), (399 - y) / 88);
    }
    show(rows(10), 0);
    EXPECT_EQ(takeShown(), Indices());
    show(rows(0), 3);
    EXPECT_EQ(takeShown(), Indices());
}

TEST_F(VirtualListView, PlacesItemsInAGrid) {
    WNVirtualListViewLayoutParam param;
    param.itemSize = {40, 30};
    param.itemCount = 7;
    param.rowSpacing = 2;
    param.columnSpacing = 4;
    param.marginLeft = 5;
    param.marginTop = 6;
    param.marginRight = 7;
    param.marginBottom = 8;
    // With 3 lanes, vertical item 6 opens the third row: y = -(6 + 2 * (30 + 2) + 30) = -100. The
    // width is 5 + 3 * 40 + 2 * 4 + 7 = 140. Horizontal items fill a column first, so item 6
    // stands at x = 5 + 2 * (40 + 4) = 93. No lanes count as one, and without a direction just the
    // margins remain.
    const struct {
        WNScrollView::DIRECTION direction;
        unsigned lanes;
        engine::Point last;
        Size content;
    } kCases[] = {
        {WNScrollView::VERTICAL, 3, {5, -100}, {140, 108}},
        {WNScrollView::VERTICAL, 0, {5, -228}, {52, 236}},
        {WNScrollView::HORIZONTAL, 3, {93, -36}, {140, 108}},
        {WNScrollView::HORIZONTAL, 0, {269, -36}, {316, 44}},
        {WNScrollView::NONE, 3, {}, {12, 14}},
    };
    for (const auto& given : kCases) {
        param.direction = given.direction;
        param.columnCount = param.rowCount = given.lanes;
        // The view is smaller than one item, so the last one has no node until showItem() brings
        // it into view.
        auto* list = show(param, 7, {10, 10});
        EXPECT_EQ(list->getScrollView()->getContainer()->getContentSize(), given.content);
        list->showItem(6);
        const Node* last = list->getListItemContainer()->getChildByTag(6);
        ASSERT_EQ(last != nullptr, given.direction != WNScrollView::NONE);
        if (last) {
            EXPECT_EQ(last->getPosition(), given.last);
        }
    }
}

TEST_F(VirtualListView, MakesRoomBetweenItsRows) {
    using Insert = WNVirtualListViewLayoutParam::InsertSprite;
    const auto node = [] {
        Node* node = Node::create();
        node->setContentSize({50, 20});
        return node;
    };
    WNVirtualListViewLayoutParam param;
    param.direction = WNScrollView::VERTICAL;
    param.itemSize = {40, 30};
    param.itemCount = 8;
    param.columnCount = 3;
    param.rowSpacing = 5;
    Node* search = node();
    Node* caption = node();
    Node* end = node();
    // An insert goes before the item with its index, and one beyond the last item goes to the end.
    // Item 4 starts a new row because of the caption, although item 3 stands alone in its row.
    param.insertSprites = {{0, search}, {4, caption, 2, 3, Insert::RIGHT}, {99, end}};
    auto* list = show(param, 8, {200, 260});
    // The search field takes 20 points, so the first row lies at -(20 + 30) = -50. Between the
    // rows at -85 and -145 there are 30 points of room: 5 of row spacing, 2 above the caption, its
    // 20 and 3 below.
    const std::vector<engine::Point> places{{0, -50},  {40, -50},  {80, -50},  {0, -85},
                                            {0, -145}, {40, -145}, {80, -145}, {0, -180}};
    for (int i = 0; i < 8; ++i) {
        EXPECT_EQ(list->getListItemContainer()->getChildByTag(i)->getPosition(), places[i]) << i;
    }
    // Inserts are centred, (200 - 50) / 2 = 75, unless told otherwise; the caption at the right
    // starts at 200 - 50 = 150.
    EXPECT_EQ(search->getBoundingBox(), engine::Rect(75, -20, 50, 20));
    EXPECT_EQ(caption->getBoundingBox(), engine::Rect(150, -112, 50, 20));
    EXPECT_EQ(end->getBoundingBox(), engine::Rect(75, -200, 50, 20));
    // 110 points below the upper edge is inside the caption, which counts as beside the items.
    stage.tap(175, 290);
    EXPECT_EQ(take(), (Events{"beside", "beside ended"}));

    param.insertSprites.clear();
    param.columnCount = 1;
    // Sizes given one by one replace the common one: 10 + 5 + 300 + 5 + 10 = 330. Item 1 reaches
    // past the lower edge, so item 2 isn't requested.
    param.itemSizes = {{100, 10}, {200, 300}, {100, 10}};
    param.itemCount = 3;
    list = show(param, 1, {200, 260});
    EXPECT_EQ(list->getScrollView()->getContainer()->getContentSize().height, 330);
    EXPECT_EQ(takeShown(), (Indices{0, 1}));
}

TEST_F(VirtualListView, TellsTouchesOfItems) {
    show(rows(10), 5);
    stage.tap(100, 350);
    EXPECT_EQ(take(), (Events{"began 0", "ended 0", "selected 0"}));
    stage.seconds(0.5f);

    stage.touchBegan(100, 350);
    // Long enough for a long touch, which is told while the finger is still down.
    stage.seconds(1.1f);
    EXPECT_EQ(take(), (Events{"began 0", "long 0"}));
    stage.touchCancelled(100, 350);
    EXPECT_EQ(take(), Events{"cancelled 0"});

    listener->handles = true;
    stage.touchBegan(100, 250, 1);
    stage.seconds(1.1f);
    stage.touchEnded(100, 250, 1);
    EXPECT_EQ(take(), Events{"began 1"});
    // What is given up is told in any case.
    stage.touchBegan(100, 250, 1);
    // The second finger is below the list, whose lower edge is at 140, and still ends the first
    // touch. The cancellation arrives although the touch was handled.
    stage.touchBegan(100, 100, 2);
    EXPECT_EQ(take(), (Events{"began 1", "cancelled 1"}));
}

TEST_F(VirtualListView, MayBeRemovedWhenAnItemIsSelected) {
    auto* list = show(rows(10), 5);
    const auto handle = list->weakHandle();
    listener->leaves = true;
    stage.tap(100, 350);
    stage.seconds(0.5f);
    // Began, ended and selected: the removal comes with the last of them, and nothing follows it.
    EXPECT_EQ(take().size(), 3u);
    EXPECT_TRUE(handle.expired());
}

}  // namespace
}  // namespace lussetApp::ui
