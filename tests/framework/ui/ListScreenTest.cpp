/*
 * Builds one screen with a pager, a virtual list with its scroll bar and a list of three columns,
 * then compares a picture of it with a stored one. The fixture paints the images, fills the scene
 * and shows it before the test moves anything. Voyage supplies the rows of the virtual list when
 * asked and answers a selected row with a toast. The test brings each list to a place in its
 * middle, taps, waits and saves the picture.
 */
#include <gtest/gtest.h>

#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/Image.h"
#include "engine/NineSlice.h"
#include "engine/Scene.h"
#include "engine/TextLabel.h"
#include "framework/platform/WNToast.h"
#include "framework/ui/list/WNPager.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "framework/ui/scroll/WNScrollBar.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"

using namespace engine;
using namespace lussetApp::ui;

namespace {

constexpr Color3 kInk{60, 40, 20};

void addText(Node* node, const std::string& text, float size, Point place,
             const Color3& color = kWhite) {
    TextLabel* label = TextLabel::create(text, "", size);
    label->setColor(color);
    label->setPosition(place);
    node->addChild(label);
}

NineSlice* plank(const Size& size) {
    NineSlice* plank = NineSlice::create("plank");
    plank->setContentSize(size);
    // With the anchor in the lower left corner, positions given to a plank are those of its
    // corner, not its middle.
    plank->setAnchorPoint({0, 0});
    return plank;
}

// The islands of a long voyage.
struct Voyage : Object, WNVirtualListViewEventListener {
    void reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) override {
        // A holder can come back for another index, so the row it carried before has to go first.
        holder->removeAllChildren();
        NineSlice* row = plank({140, 40});
        // Indices start at 0 and the names at 1, so index 4999 reads 第5000の島.
        addText(row, "第" + std::to_string(index + 1) + "の島", 14, {70, 20});
        holder->addChild(row);
    }
    void itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) override {
        const std::string name = "第" + std::to_string(args->itemIndex + 1) + "の島へ出航";
        WNToast::showMessage(name.c_str());
    }
};

// All lists together, as a player meets them on a screen.
struct ListScreen : testing::Test {
    ListScreen() {
        // The images must exist before the sprites and planks below are created by these names.
        paintFrame("plank", 40);
        paintCoin("coin", 80);
        paint("knob", 8, 80, {250, 220, 120, 255});
        // Added first, so it lies behind everything else in the scene.
        scene->addChild(ColorLayer::create(Color4{20, 50, 80, 255}));
        addText(scene, "航海の記録", 20, {160, 456});
        addPager();
        addVoyage();
        addTreasure();
        Director& director = Director::instance();
        // A scene can be replaced only when one is running. The first has to be started with
        // runScene().
        director.getRunningScene() ? director.replaceScene(scene) : director.runScene(scene);
        phone.frame();
        islands->start();
    }
    ~ListScreen() override { Director::instance().reset(); }

    void addPager() {
        pager = WNPager::create({250, 110}, true);
        pager->setPosition({35, 320});
        // The neighbours are seen beside the page.
        pager->getListView()->getScrollView()->setClipping(false);
        for (const char* name : {"東の艦隊", "西の艦隊", "南の艦隊", "北の艦隊"}) {
            Node* page = Node::create();
            page->setContentSize({250, 110});
            // The board is 10 narrower than its page and set in by 5, which leaves a gap of 10
            // between the boards of neighbouring pages.
            NineSlice* board = plank({240, 110});
            board->setPosition({5, 0});
            addText(board, name, 22, {120, 55});
            page->addChild(board);
            pager->addItem(page);
        }
        scene->addChild(pager);
    }
    void addVoyage() {
        WNVirtualListViewLayoutParam param;
        param.direction = WNScrollView::VERTICAL;
        // Rows of 40 with 4 between them come to 10000 * 44 - 4 = 439996 in height, far too many
        // to build a node for each.
        param.itemCount = 10000;
        param.itemSize = {140, 40};
        param.rowSpacing = 4;
        islands = WNVirtualListView::create({140, 270}, 8, param, voyage.get());
        islands->setPosition({8, 30});
        scene->addChild(islands);
        Sprite* knob = Sprite::create("knob");
        // The bar is tied to the scroll view of the islands, so the list must be there first. It
        // stands at 153, between the right edge of the list at 148 and the treasure at 163.
        WNScrollBar* bar = WNScrollBar::create(islands->getScrollView(), knob);
        bar->setPositionX(153);
        bar->setMinPosition(30);
        bar->setTopMargin(20);
        bar->setBottomMargin(20);
        scene->addChild(bar);
    }
    void addTreasure() {
        treasure = WNListView::createMultiColumn({150, 270}, 3);
        treasure->setPosition({163, 30});
        // Three coins of 40 with two gaps of 8 after a margin of 7 end at 143, within the width of
        // 150.
        treasure->setSpaces({.row = 8, .column = 8, .left = 7});
        for (int i = 1; i <= 40; ++i) {
            Sprite* coin = Sprite::create("coin");
            addText(coin, std::to_string(i), 14, {20, 20}, kInk);
            treasure->addItem(coin);
        }
        scene->addChild(treasure);
    }

    // Members are set up in this order, so the phone is ready before the scene is created.
    Phone& phone = testPhone();
    Ref<Scene> scene = Scene::create();
    Ref<Voyage> voyage = Ref<Voyage>::adopt(new Voyage);
    // The scene owns these three once they are added to it. The pointers are good only while they
    // stay there.
    WNPager* pager = nullptr;
    WNVirtualListView* islands = nullptr;
    WNListView* treasure = nullptr;
};

TEST_F(ListScreen, LooksTidyInTheMiddleOfItsWay) {
    islands->showItem(4999);
    // A row of coins takes 48, so a shift of 70 stops between rows and the picture also shows
    // coins cut off at the edge.
    treasure->getScrollView()->setScrollOffsetY(treasure->getScrollView()->getScrollOffsetY() - 70);
    pager->setIndex(1, false);
    // Selecting an island brings up the toast, which belongs in the picture too.
    phone.tap(80, 200);
    // Gives the toast and the lists time to settle before the picture is taken.
    phone.run(0.3);
    const std::string path = phone.folder() + "/screen.png";
    ASSERT_TRUE(phone.savePicture(path));
    const Ref<Image> picture = Image::createFromFile(path);
    expectPicture(*picture.get(), "tests/framework/ui/pictures/lists.png");
}

}  // namespace
