/*
 * Plays touches on a menu with two items and reads back the letters that the items write down: s
 * for selected, u for unselected, a for activated. The fixture builds stage, scene, items and menu
 * anew for each test, and take() hands over what was written since the last look. The last tests
 * leave the touches aside and check opacity, images and alignment.
 */
#include "engine/Menu.h"

#include <gmock/gmock.h>

#include "engine/Actions.h"
#include "engine/MenuItem.h"
#include "engine/Sprite.h"
#include "tests/kit/Stage.h"

using namespace engine;

namespace {

class Item : public MenuItem {
public:
    explicit Item(std::string& record) : m_record(record) { setContentSize({40, 20}); }
    void selected() override {
        m_record += "s";
        MenuItem::selected();
    }
    void unselected() override {
        m_record += "u";
        MenuItem::unselected();
    }
    // The callback runs before the base class is called, so the item has to stay alive even when
    // the callback removes its menu.
    void activate() override {
        m_record += "a";
        if (onActivate) {
            onActivate();
        }
        MenuItem::activate();
    }
    std::function<void()> onActivate;

private:
    std::string& m_record;
};

class MenuTest : public testing::Test {
protected:
    Item* item(Point position) {
        Item* item = autoreleased(Ref<Item>::adopt(new Item(record)));
        item->setPosition(position);
        return item;
    }
    // Empties the record as it returns it, so each expectation sees only the letters that came
    // after the previous one.
    std::string take() { return std::exchange(record, {}); }

    // The order of these members matters: they are initialised from top to bottom, and each uses
    // those above it. The items bind to the record, the menu needs both items and the scene. As
    // the first member, the record is also destroyed last.
    std::string record;
    Stage stage;
    Scene* scene = stage.scene();
    Item* left = item({-50, 0});
    Item* right = item({50, 0});
    Menu* menu = [this] {
        Menu* menu = Menu::create({left, right});
        scene->addChild(menu);
        return menu;
    }();
};

}  // namespace

TEST_F(MenuTest, SelectsUnderTheFingerAndActivatesAtItsEnd) {
    // The menu stands in the window's centre.
    stage.tap(110, 240);
    EXPECT_EQ(take(), "sua");
    stage.touchBegan(110, 240);
    // With the centre at x = 160 the items stand at 110 and 210, so 160 lies in the gap between
    // them. The finger leaves the left item here and reaches the right one with the next move.
    stage.touchMoved(160, 240);
    stage.touchMoved(210, 240);
    stage.touchEnded(210, 240);
    EXPECT_EQ(take(), "susua");
    stage.touchBegan(110, 240);
    stage.touchMoved(160, 240);
    stage.touchEnded(160, 240);
    // The u came with the move into the gap; a finger lifted there activates nothing.
    EXPECT_EQ(take(), "su");
    stage.touchBegan(110, 240);
    stage.touchCancelled(110, 240);
    EXPECT_EQ(take(), "su");
    stage.touchBegan(110, 240);
    // The menu goes while the finger is down: the item is still unselected, but not activated.
    menu->removeFromParent();
    stage.touchEnded(110, 240);
    EXPECT_EQ(take(), "su");
}

TEST_F(MenuTest, RefusesWhatCannotBeTapped) {
    const struct {
        const char* what;
        std::function<void()> change;
        std::function<void()> undo;
    } cases[] = {
        {"disabled menu", [&] { menu->setEnabled(false); }, [&] { menu->setEnabled(true); }},
        {"disabled item", [&] { left->setEnabled(false); }, [&] { left->setEnabled(true); }},
        {"hidden item", [&] { left->setVisible(false); }, [&] { left->setVisible(true); }},
        {"hidden ancestor", [&] { scene->setVisible(false); }, [&] { scene->setVisible(true); }},
        {"hook that disagrees",
         [&] { left->checkCallback = [](Node*, const Point& p) { return p.x > 200; }; },
         [&] { left->checkCallback = {}; }},
    };
    // The second tap, after undo, shows that it was the change that blocked the first one, and it
    // leaves the menu in order for the next case.
    for (const auto& [what, change, undo] : cases) {
        change();
        stage.tap(110, 240);
        EXPECT_EQ(take(), "") << what;
        undo();
        stage.tap(110, 240);
        EXPECT_EQ(take(), "sua") << what;
    }
}

TEST_F(MenuTest, AnItemThatIsShrunkToNothingIsTappedNowhere) {
    left->removeFromParent();
    right->setScaleX(0);
    // A transform with a scale of 0 has no inverse, so a false hit could turn up far from the
    // item. The taps therefore cover the whole window, 17 by 25 of them.
    for (float x = 0; x <= 320; x += 20) {
        for (float y = 0; y <= 480; y += 20) {
            stage.tap(x, y);
        }
    }
    EXPECT_EQ(take(), "");
}

TEST_F(MenuTest, TheHookIsAskedAgainAtTheEnd) {
    bool agrees = true;
    // Says yes to the first question and no afterwards: the touch selects the item, but its end
    // only unselects it.
    left->checkCallback = [&](Node*, const Point&) { return std::exchange(agrees, false); };
    stage.tap(110, 240);
    EXPECT_EQ(take(), "su");
}

TEST_F(MenuTest, TracksOneFinger) {
    stage.touchBegan(110, 240, 0);
    // The second finger lands on the right item while the first holds the left one. It must add no
    // letters, neither now nor when it is lifted.
    stage.touchBegan(210, 240, 1);
    stage.touchEnded(210, 240, 1);
    stage.touchEnded(110, 240, 0);
    EXPECT_EQ(take(), "sua");
}

TEST_F(MenuTest, ATouchThatItLosesLeavesItReadyForTheNext) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"switched off and on",
         [this] {
             menu->setTouchEnabled(false);
             menu->setTouchEnabled(true);
         }},
        {"another priority", [this] { menu->setTouchPriority(menu->getTouchPriority() - 1); }},
    };
    for (const auto& [what, change] : cases) {
        stage.touchBegan(110, 240);
        change();
        stage.touchEnded(110, 240);
        // The menu has lost the touch, so its end brings neither u nor a. The full tap that
        // follows shows that no old touch is left behind to block a new one.
        EXPECT_EQ(take(), "s") << what;
        stage.tap(110, 240);
        EXPECT_EQ(take(), "sua") << what;
    }
}

TEST_F(MenuTest, AnItemThatIsRemovedUnderTheFingerDoesNothing) {
    // Holds the item beyond its removal from the menu, while the touch is still going on.
    const Ref<Item> kept = left;
    stage.touchBegan(110, 240);
    left->removeFromParent();
    stage.touchEnded(110, 240);
    EXPECT_EQ(take(), "su");
}

TEST_F(MenuTest, AnItemMayRemoveItsMenu) {
    left->onActivate = [this] { menu->removeFromParent(); };
    stage.tap(110, 240);
    // The menu is gone by now, so this tap adds nothing to the letters of the first.
    stage.tap(110, 240);
    EXPECT_EQ(take(), "sua");
    EXPECT_EQ(scene->getChildrenCount(), 0u);
}

TEST_F(MenuTest, HandsItsOpacityToItemsAndTheirImages) {
    Sprite* image = Sprite::create();
    ImageMenuItem* button = ImageMenuItem::create(image, image, image);
    menu->addChild(button);
    // The same sprite given for all three states becomes a child only once.
    EXPECT_EQ(button->getChildrenCount(), 1u);
    menu->runAction(FadeTo::create(0.1f, 55));
    menu->setColor({1, 2, 3});
    // These frames have to outlast the fade of 0.1 seconds, as 55 is reached only at its end.
    stage.frames(8);
    EXPECT_EQ(image->getOpacity(), 55);
    EXPECT_EQ(image->getColor(), Color3(1, 2, 3));
}

TEST_F(MenuTest, ShowsTheImageOfTheState) {
    Sprite* images[] = {Sprite::create(), Sprite::create(), Sprite::create()};
    images[0]->setContentSize({30, 30});
    ImageMenuItem* button = ImageMenuItem::create(images[0], images[1]);
    EXPECT_EQ(button->getContentSize(), Size(30, 30));
    // One letter per image, in the order of the array: v if it hangs in a parent and is visible,
    // otherwise a dash.
    const auto shown = [&] {
        std::string text;
        for (Sprite* image : images) {
            text += image->getParent() && image->isVisible() ? 'v' : '-';
        }
        return text;
    };
    EXPECT_EQ(shown(), "v--");
    button->selected();
    EXPECT_EQ(shown(), "-v-");
    button->unselected();
    button->setEnabled(false);
    // There is no image for the disabled state yet, so the normal one stands in.
    EXPECT_EQ(shown(), "v--");
    button->setDisabledImage(images[2]);
    EXPECT_EQ(shown(), "--v");
    button->setEnabled(true);
    button->setNormalImage(images[2]);
    // The third sprite, until now the disabled image, serves as the normal one too, and the first
    // is no longer shown.
    EXPECT_EQ(shown(), "--v");

    // One sprite for all states is never hidden.
    ImageMenuItem* plain = ImageMenuItem::create(images[0], images[0], images[0]);
    plain->selected();
    plain->setEnabled(false);
    EXPECT_TRUE(images[0]->isVisible());
}

TEST_F(MenuTest, AlignsItemsAroundItsMiddle) {
    // Two widths of 40 and a gap of 10 make 90, so the row runs from -45 to 45 and the middles of
    // the items lie at -25 and 25.
    menu->alignItemsHorizontally(10);
    EXPECT_EQ(left->getPosition(), Point(-25, 0));
    EXPECT_EQ(right->getPosition(), Point(25, 0));
}
