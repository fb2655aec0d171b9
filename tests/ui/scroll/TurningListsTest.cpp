/*
 * Checks two lists that turn their items past a selected place: one along an arch, one through a
 * row of fixed slots. The shared listener writes callbacks down as short texts, so a test can
 * compare what was reported and in which order. Each part has a show method that clears the scene
 * and builds a list of the wanted length, after which drags and taps move it and time lets it
 * settle. Taking the events empties the log, which keeps the cases of a table apart.
 */
#include <gtest/gtest.h>

#include "engine/Sprite.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"
#include "ui/scroll/LTArchListView.h"
#include "ui/scroll/RZItemSelector.h"

namespace {

using engine::Node;
using engine::Point;
using engine::Sprite;
using Events = std::vector<std::string>;

struct TurningListener : engine::Object, LTArchListViewEventListener, RZItemSelectorListener {
    void topItemIndexChanged(LTArchListView*, size_t previous, size_t current) override {
        note("from " + std::to_string(previous) + " to " + std::to_string(current));
    }
    void archViewTouchEnded(LTArchListView*) override { note("ended"); }
    void archViewTouchSelected(LTArchListView* view) override {
        note("selected " + std::to_string(view->getIndex()));
    }
    void itemTouched(RZItemSelector*, int index) override {
        note("touched " + std::to_string(index));
    }
    void selectItemChanged(RZItemSelector*, int index) override {
        note("near " + std::to_string(index));
    }
    void selectItemChangeConfirmed(RZItemSelector*, int index) override {
        note("at " + std::to_string(index));
    }
    // Called while items travel between slots, so it is checked on the spot and not logged. The
    // share is below 1 because a full step counts as the next item, and 6 is the number of items
    // the tests show.
    void targetNodeStatusChanged(RZItemSelector*, int from, int to, float share) override {
        EXPECT_TRUE(from >= 0 && from <= to && to < 6 && share >= 0 && share < 1);
    }
    void note(const std::string& event) { events.push_back(event); }

    Events events;
};

struct TurningLists : testing::Test {
    Events take() { return std::exchange(listener->events, {}); }
    // A whole gesture: press, equal steps with a frame after each, release and two seconds to come
    // to rest. With a way of 0 it amounts to a tap.
    void drag(Point from, float way, int frames = 10) {
        stage.touchBegan(from.x, from.y);
        for (int i = 1; i <= frames; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(frames);
            stage.touchMoved(from.x + way * share, from.y);
            stage.frames();
        }
        stage.touchEnded(from.x + way, from.y);
        stage.seconds(2);
    }

    Stage stage;
    engine::Scene* scene = stage.scene();
    engine::Ref<TurningListener> listener =
        engine::Ref<TurningListener>::adopt(new TurningListener);
};

// ---- the arch -----------------------------------------------------------------------------------

struct ArchList : TurningLists {
    // 90 x 45 about (160, 240).
    LTArchListView* show(int count, bool isCircle = false) {
        scene->removeAllChildren();
        auto* list = LTArchListView::create({90, 45}, {.radius = 150, .isCircle = isCircle});
        // Widens the touch area far to the sides but little in height, so presses at x 20 and 300
        // count and one at y 300 does not.
        list->setTouchMargin({150, 15});
        list->setSwipeRate(0.3f);
        list->setPosition({160, 240});
        for (int i = 0; i < count; ++i) {
            list->addItem(Node::create());
        }
        list->registerEventHandler(listener.get());
        scene->addChild(list);
        return list;
    }
    static Point placeOf(const LTArchListView* list, size_t index) {
        // Item positions are relative to the list, while the tests compare with points in the
        // window.
        return list->convertToWorldSpace(list->getItems()[index]->getPosition());
    }
};

TEST_F(ArchList, PlacesItsItemsByTheirTurn) {
    LTArchListView* list = show(3);
    EXPECT_NEAR(placeOf(list, 0).distance({160, 240}), 0, 0.01f);
    EXPECT_EQ(list->getItems()[0]->getScale(), 1);
    // 60 degrees to either side.
    EXPECT_NEAR(placeOf(list, 1).distance({160 + 129.9f, 240 - 15}), 0, 0.1f);
    EXPECT_NEAR(placeOf(list, 2).distance({160 - 129.9f, 240 - 15}), 0, 0.1f);
    // The scale falls evenly from 1 in front to 0.6 at 90 degrees; at 60 degrees that is 1 - 0.4 *
    // 2 / 3, about 0.733.
    EXPECT_NEAR(list->getItems()[1]->getScale(), 0.6f + 0.4f / 3, 0.001f);
    EXPECT_EQ(list->getChildren().back(), list->getItems()[0]) << "the front one is drawn last";

    // Accepted at once, but the items need time: after three frames item 1 is still right of the
    // middle.
    EXPECT_TRUE(list->setIndex(1));
    stage.frames(3);
    EXPECT_GT(placeOf(list, 1).x, 161) << "on its way";
    stage.seconds(0.2f);
    EXPECT_NEAR(placeOf(list, 1).distance({160, 240}), 0, 0.01f);
    // Three items end at index 2. The refusal must stay silent too, as the single event below
    // shows.
    EXPECT_FALSE(list->setIndex(3));
    EXPECT_EQ(take(), Events{"from 0 to 1"});

    list = show(4, true);
    EXPECT_NEAR(placeOf(list, 0).distance({160, 240 - 30}), 0, 0.01f) << "the lowest of a circle";
    EXPECT_EQ(list->getChildren().back(), list->getItems()[0]);
}

TEST_F(ArchList, TurnsByFingersAndTellsTaps) {
    // The limit for turning lies between 29 and 31. However long the drag, it turns by one item,
    // and going back from 0 leads round to 4. A short drag of 10 still selects the item in front,
    // while a press at the side turns the list that way and selects nothing.
    const struct {
        Point from;
        float way;
        size_t to;
        Events events;
    } kCases[] = {
        {{160, 240}, -29, 0, {"ended"}},
        {{160, 240}, -31, 1, {"from 0 to 1", "ended"}},
        {{160, 240}, -140, 1, {"from 0 to 1", "ended"}},
        {{160, 240}, 31, 4, {"from 0 to 4", "ended"}},
        {{160, 240}, 10, 0, {"ended", "selected 0"}},
        {{300, 240}, 0, 1, {"from 0 to 1", "ended"}},
        {{20, 240}, 0, 4, {"from 0 to 4", "ended"}},
        {{160, 300}, -31, 0, {}},
    };
    for (const auto& given : kCases) {
        LTArchListView* list = show(5);
        drag(given.from, given.way);
        EXPECT_EQ(list->getIndex(), given.to) << given.way;
        EXPECT_NEAR(placeOf(list, given.to).distance({160, 240}), 0, 0.01f) << given.way;
        EXPECT_EQ(take(), given.events) << given.way;
    }
    // A single item has nothing to turn to, so just the end of the touch is told. An empty list
    // tells nothing at all.
    show(1);
    drag({160, 240}, -100);
    EXPECT_EQ(take(), Events{"ended"});
    show(0);
    drag({160, 240}, -100);
    EXPECT_EQ(take(), Events());
}

// ---- the selector -------------------------------------------------------------------------------

struct ItemSelector : TurningLists {
    // Items of 40 in slots from 10 to 214, of which the third at 112 is the selected one.
    RZItemSelector* show(int count) {
        scene->removeAllChildren();
        std::vector<ItemSelectorSlot> slots;
        for (int i = 0; i < 5; ++i) {
            // Position, scale and opacity: i % 4 is 0 for the first and the last slot, so items
            // fade out at both ends.
            slots.push_back({{10 + 51.0f * static_cast<float>(i), 100}, 1, i % 4 ? 1.0f : 0.0f});
        }
        auto* selector = RZItemSelector::create({320, 50}, slots, 2, listener.get());
        // Slots are given in the scene's coordinates, so the selected one at 112, 100 becomes 112,
        // 5 inside the selector.
        selector->setPosition({0, 95});
        paint("page", 80, 80, {255, 255, 255, 255});
        for (int i = 0; i < count; ++i) {
            selector->addItem(Sprite::create("page"));
        }
        scene->addChild(selector);
        return selector;
    }
};

TEST_F(ItemSelector, BringsOneItemToTheSelectedSlot) {
    // One slot is 51 wide. The slow 20 is less than half of that and goes back, but in 4 frames it
    // has enough speed for the next item. The 150 would cover barely three slots by itself and
    // reaches the fifth item through its speed.
    const struct {
        float way;
        int frames;
        int to;
    } kCases[] = {
        {-51, 60, 1},  // slowly by one
        {-20, 60, 0},  // back again, without speed
        {-20, 4, 1},   // a flick runs on
        {-150, 7, 5},  // and a strong one far
        {100, 10, 0},  // but not beyond the ends
    };
    for (const auto& given : kCases) {
        RZItemSelector* selector = show(6);
        stage.touchBegan(250, 120);
        for (int i = 0; i < given.frames; ++i) {
            const float share = static_cast<float>(i + 1) / static_cast<float>(given.frames);
            stage.touchMoved(250 + given.way * share, 120);
            stage.frames();
        }
        if (given.frames == 60) {
            stage.frames(10);  // the finger rests
        }
        stage.touchEnded(250 + given.way, 120);
        stage.seconds(2);
        EXPECT_EQ(selector->getSelectedItemIndex(), given.to) << given.way;
        EXPECT_EQ(selector->getItemSprite(given.to)->getPosition(), Point(112, 5));
        // Other events may come on the way, but the confirmed index has to be the last word.
        EXPECT_EQ(take().back(), "at " + std::to_string(given.to));
    }
}

TEST_F(ItemSelector, TakesTapsOnItsItems) {
    RZItemSelector* selector = show(6);
    stage.tap(120, 120);
    EXPECT_EQ(take(), Events{"touched 0"});
    // Item 1 waits in the slot at 163 and is 40 wide, so this hits it. A tap beside the selected
    // slot brings the item there instead of reporting it as touched.
    stage.tap(170, 120);
    stage.seconds(0.3f);
    EXPECT_EQ(take(), (Events{"near 1", "at 1"}));
    EXPECT_EQ(selector->getItemSprite(3)->getOpacity(), 0) << "in the last slot";
    EXPECT_TRUE(selector->isNodeHasItem(4));
    selector->selectItem(5);
    // With the last item selected, the slots after the selected one are empty.
    EXPECT_FALSE(selector->isNodeHasItem(3));
    // An index beyond the items changes nothing.
    selector->selectItem(99);
    EXPECT_EQ(selector->getSelectedItemIndex(), 5);
    selector->clearItem();
    stage.tap(120, 120);
    EXPECT_EQ(selector->getSelectedItemIndex(), 0);
    EXPECT_FALSE(selector->getItemSprite(0));
}

}  // namespace
