/*
 * Puts five kinds of touchable list through the same mishaps and checks that a plain tap still
 * selects one item afterwards. A table of kinds makes and refills the lists, a table of mishaps
 * disturbs them in the middle of a drag or fling, and one listener counts the taps of them all.
 * Every pair gets a new list, time to settle and a single tap in the window's middle. Two more
 * tests cover how far a page must be dragged before it turns, and how several lists look while
 * they move.
 */
#include <gtest/gtest.h>

#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/ui/list/WNPager.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "tests/kit/Paint.h"
#include "tests/kit/StageTest.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scroll/LTArchListView.h"
#include "ui/scroll/RZItemSelector.h"
#include "ui/scroll/RZTouchScrollBar.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPagerView.h"

using namespace lussetApp::ui;
using engine::Node;
using engine::Size;

namespace {

// Counts the taps on items of every kind of list.
struct Taps : engine::Object,
              WNPagerEventListener,
              WNVirtualListViewEventListener,
              LTArchListViewEventListener,
              RZItemSelectorListener {
    void itemTouchSelected(WNListView*, WNListViewEventArgs*) override { ++count; }
    void reuquestedShowItem(WNVirtualListView*, unsigned, Node*) override {}
    void itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs*) override { ++count; }
    void archViewTouchSelected(LTArchListView*) override { ++count; }
    void itemTouched(RZItemSelector*, int) override { ++count; }
    int count = 0;
};

// The view shows two items at a time, so ten of them leave plenty to scroll.
constexpr Size kView{200, 200};
constexpr Size kItem{200, 100};

Node* createItem() {
    Node* item = Node::create();
    item->setContentSize(kItem);
    return item;
}

// Each makes a list of ten with an item in the window's middle, and fills it anew.
struct Kind {
    // Goes into the failure message together with the mishap's name.
    const char* name;
    Node* (*create)(Taps* taps);
    // Must work with a finger down or the list running. The virtual list is started again instead
    // of filled, and the arch list just gets a new default index.
    void (*rebuild)(Node* list);
};

void fill(WNListView* list) {
    // Clearing first keeps the count at ten when the list is filled a second time, which may
    // happen in the middle of a touch.
    list->clearListItem();
    for (int i = 0; i < 10; ++i) {
        list->addItem(createItem());
    }
}

void fill(RZItemSelector* selector) {
    selector->clearItem();
    for (int i = 0; i < 10; ++i) {
        // Needs the picture "item", so the test paints it before it makes a selector.
        selector->addItem(engine::Sprite::create("item"));
    }
}

const Kind kKinds[] = {
    {"list",
     [](Taps* taps) -> Node* {
         auto* list = WNListView::createVertical(kView);
         fill(list);
         list->registerEventListener(taps);
         list->setPosition({60, 140});
         return list;
     },
     [](Node* list) { fill(static_cast<WNListView*>(list)); }},
    {"pager",
     [](Taps* taps) -> Node* {
         auto* pager = WNPager::create(kView, true);
         fill(pager->getListView());
         pager->registerEventListener(taps);
         // Lower than the plain list by 50, half an item's height.
         pager->setPosition({60, 90});
         return pager;
     },
     [](Node* pager) { fill(static_cast<WNPager*>(pager)->getListView()); }},
    {"virtual list",
     [](Taps* taps) -> Node* {
         WNVirtualListViewLayoutParam param;
         param.direction = WNScrollView::VERTICAL;
         param.itemCount = 10;
         param.itemSize = kItem;
         auto* list = WNVirtualListView::create(kView, 4, param, taps);
         list->setPosition({60, 140});
         return list;
     },
     [](Node* list) { static_cast<WNVirtualListView*>(list)->start(); }},
    {"arch list",
     [](Taps* taps) -> Node* {
         auto* list = LTArchListView::create(kView, {.radius = 100});
         for (int i = 0; i < 10; ++i) {
             list->addItem(createItem());
         }
         list->registerEventHandler(taps);
         // The arch list's position is its centre, whereas the others are placed by their lower
         // left corner.
         list->setPosition({160, 240});
         return list;
     },
     [](Node* list) { static_cast<LTArchListView*>(list)->setDefaultIndex(3); }},
    {"selector",
     [](Taps* taps) -> Node* {
         // The slots are given in the scene's coordinates. The selected one, at 141, 230, holds a
         // sprite of 40 and so covers the 160, 240 that the test taps.
         auto* selector =
             RZItemSelector::create(kView, {{{90, 230}}, {{141, 230}}, {{192, 230}}}, 1, taps);
         fill(selector);
         selector->setPosition({60, 140});
         return selector;
     },
     [](Node* selector) { fill(static_cast<RZItemSelector*>(selector)); }},
};

TEST(TouchedLists, TakeTapsAfterEveryMishap) {
    Stage stage;
    paint("item", 80, 80, {255, 255, 255, 255});
    engine::Scene* scene = stage.scene();
    const auto taps = engine::Ref<Taps>::adopt(new Taps);
    // Read by show and by the refilling mishaps, so the loop has to set it before either runs.
    const Kind* kind = nullptr;
    engine::Ref<Node> list;
    // Swaps in a new list of the current kind. It also serves as a mishap, so the old list may
    // still have a finger on it or be running when it is removed.
    const auto show = [&] {
        if (list) {
            list->removeFromParent();
        }
        list = kind->create(taps);
        scene->addChild(list);
        // This kind stays idle until started, which is done here once it is in the scene.
        if (auto* virtualList = dynamic_cast<WNVirtualListView*>(list.get())) {
            virtualList->start();
        }
        stage.frames();
    };
    // Moves left and up at once, 12 each way per frame, so that vertical and horizontal lists both
    // react. After four steps the finger is at 112, 288 and still down.
    const auto drag = [&](int id = 1) {
        stage.touchBegan(160, 240, id);
        for (int i = 1; i < 5; ++i) {
            const auto way = static_cast<float>(i * 12);
            stage.touchMoved(160 - way, 240 + way, id);
            stage.frames();
        }
    };
    // Lifts at 100, 300, one step of 12 beyond the last move, so the speed of the drag is still
    // there.
    const auto release = [&](int id = 1) { stage.touchEnded(100, 300, id); };
    const struct {
        const char* name;
        std::function<void()> happen;
    } kMishaps[] = {
        {"filled anew under the finger", [&] { drag(), kind->rebuild(list), release(); }},
        {"filled anew while it runs on",
         [&] { drag(), release(), stage.frames(2), kind->rebuild(list); }},
        {"replaced under the finger", [&] { drag(), show(), release(); }},
        {"replaced while it runs on", [&] { drag(), release(), stage.frames(2), show(); }},
        {"taken away and brought back",
         [&] {
             // The finger lifts while the list is outside the scene, so the list may never hear of
             // it. The reference in list keeps it alive until it is added again.
             drag();
             list->removeFromParent(false);
             release();
             stage.frames(2);
             scene->addChild(list);
         }},
        {"two fingers", [&] { drag(1), drag(2), release(1), release(2); }},
        {"a lost finger", [&] { drag(), stage.touchCancelled(100, 300, 1); }},
        {"flung twice", [&] { drag(), release(), stage.frames(1), drag(), release(); }},
    };
    for (const Kind& given : kKinds) {
        kind = &given;
        for (const auto& mishap : kMishaps) {
            show();
            mishap.happen();
            // A fling or a spring still under way could take the tap for a catch, so the list gets
            // time to come to rest.
            stage.seconds(2);
            // Taps counted during the mishap itself don't matter; from here exactly one is
            // expected. Zero would mean a list stuck in its old touch, two a listener told twice.
            taps->count = 0;
            stage.tap(160, 240);
            EXPECT_EQ(taps->count, 1) << kind->name << ", " << mishap.name;
            stage.seconds(0.5f);
        }
    }
}

TEST(TouchedLists, TurnHelpPagesByShortDragsOnly) {
    Stage stage;
    // Five units are too few to turn a page. Twenty are enough, and the same twenty spread over 30
    // frames show that speed isn't needed.
    const struct {
        float way;
        int frames;
        int turned;
    } kCases[] = {{-5, 3, 0}, {-20, 3, 1}, {-20, 30, 1}};
    for (const auto& given : kCases) {
        engine::Scene* scene = stage.scene();
        // With two pages a single turn reaches the last one, so its callback counts the turns.
        RZPagerView* pager = RZPagerView::create({createItem(), createItem()});
        int turned = 0;
        pager->setLastPageCallback([&turned] { ++turned; });
        scene->addChild(pager);
        stage.frames();
        stage.touchBegan(150, 100);
        stage.touchMoved(150 + given.way, 100);
        stage.frames(given.frames);
        stage.touchEnded(150 + given.way, 100);
        // Checked without another frame, so the callback has to come while the finger is being
        // lifted.
        EXPECT_EQ(turned, given.turned) << given.way << " in " << given.frames;
    }
}

using MovingLists = StageTest;

TEST_F(MovingLists, LookTidy) {
    paintFrame("plank", 60);
    paintCoin("coin", 120);
    // Centres a name on its parent and hands the parent back, so the call can stand inside addItem
    // or push_back. The parent's size must be set before, since the centre is worked out from it.
    const auto label = [](const std::string& text, Node* parent) {
        RZLabelTTF* name = RZLabelTTF::createNormalFont(text, FontCodes::FONT_PATTERN_16);
        name->setPosition(UtilityForKorvel::getNodeCenter(parent->getContentSize()));
        parent->addChild(name);
        return parent;
    };

    auto* islands = LTArchListView::create({90, 45}, {.radius = 110});
    islands->setPosition({160, 430});
    for (const char* name : {"北の島", "東の島", "南の島", "西の島", "竜の島"}) {
        islands->addItem(label(name, engine::Sprite::create("coin")));
    }
    scene->addChild(islands);

    std::vector<Node*> pages;
    for (const char* name : {"一", "二", "三"}) {
        Node* page = engine::NineSlice::create("plank");
        page->setContentSize({276, 110});
        pages.push_back(label(std::string("その") + name, page));
    }
    RZPagerView* pager = RZPagerView::create(pages);
    pager->setPosition({0, 190});
    scene->addChild(pager);

    WNListView* crew = WNListView::createVertical({260, 180});
    crew->setPosition({30, 20});
    crew->setSpaces({.row = 4});
    for (int i = 1; i <= 30; ++i) {
        Node* row = engine::NineSlice::create("plank");
        row->setContentSize({250, 44});
        crew->addItem(label("仲間 " + std::to_string(i), row));
    }
    scene->addChild(crew);
    UtilityForList::addVerticalScrollBar(scene, crew);
    stage.frames();

    // One finger pulls the pages to the left and another the crew upwards, and neither is lifted.
    // With the arch turning as well, the picture three frames later catches all three lists
    // between two places.
    stage.touchBegan(250, 290, 1);
    stage.touchMoved(130, 290, 1);
    stage.touchBegan(200, 60, 2);
    stage.touchMoved(200, 150, 2);
    islands->setIndex(1);
    stage.frames(3);
    lookTidy("lists-on-their-way");
}

}  // namespace
