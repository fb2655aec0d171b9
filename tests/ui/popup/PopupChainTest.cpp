/*
 * Checks how popups queue up over a scene and how touch priorities decide who gets a tap. Commands
 * wait in a queue by priority; each shows its popup through the queue's listener, and when it
 * closes the next one follows, until showPopupEnd. Scene, commands and buttons write what happens
 * into one list of events, so the tests compare whole sequences. The remaining tests end the scene
 * or the queue while a popup is open, and try layers of several kinds at one place.
 */
#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "tests/kit/Paint.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/popup/RZMultiPopupHelper.h"
#include "ui/popup/RZPopupHelperPopup.h"
#include "ui/scene/RZScene.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZTouchLayer.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

using Events = std::vector<std::string>;

constexpr int kSceneButton = 1;
constexpr float kClosing = 0.2f;

class Queue : public RZMultiPopupHelper {
public:
    // The tests add their commands from outside, so there is nothing to create here.
    void createPopups() override {}
};

// A screen with a button of its own at the lower left, which queues popups over it.
class PopupScene : public RZScene<PopupScene>, public RZMultiPopupHelperListener {
public:
    void initScene() override {
        RZCommonButton* button = RZPopupWindow::createButton("scene", [this] { tell("scene"); });
        button->setTapGuardEnabled(false);
        button->setPosition({40, 40});
        RZMenu* menu = RZMenu::createWithItem(button);
        menu->setPosition({0, 0});
        menu->setTouchPriority(-128);
        addChild(menu);
        queue.setListener(this);
    }

    void addPopup(engine::Node* popup, std::optional<int>) override {
        popup->setPosition({160, 240});
        // Lies over the stop layer, which the test adds at 5.
        addChild(popup, 10);
    }
    void showPopupEnd() override { tell("end"); }
    // While a popup is shown the key belongs to the queue; "scene key" is noted only when none is.
    void keyBackClickedForScene() override {
        if (queue.isShowPopup()) {
            queue.backKeyPressed();
        } else {
            tell("scene key");
        }
    }

    void tell(const std::string& event) { events.push_back(event); }
    // Leaves the list empty, so each step compares only its own events.
    Events take() { return std::exchange(events, {}); }

    Queue queue;
    Events events;
};

// Writes its life into the scene's events: its name when it runs, "ok" or "key" when its popup is
// closed, and "gone" when it is destroyed.
class Command : public RZMultiPopupCommand {
public:
    Command(PopupScene* scene, std::string name, int priority, bool hasPopup = true)
        : RZMultiPopupCommand(priority),
          m_scene(scene),
          m_name(std::move(name)),
          m_hasPopup(hasPopup) {
        // Asked before the stop layer at -600, so the popup's button still gets its taps.
        setTouchPriority(-601);
    }
    ~Command() override { m_scene->tell(m_name + " gone"); }

    void execute() override {
        m_scene->tell(m_name);
        if (!m_hasPopup) {
            // Tells the queue that there is nothing to show, so it goes on to the next command
            // without waiting for a tap.
            showPopup(nullptr);
            return;
        }
        RZPopupHelperPopup* popup = RZPopupHelperPopup::create();
        popup->setMenuButtonPriority(getTouchPriority());
        popup->addHeight(16);
        popup->addYesButton([this] {
            m_scene->tell(m_name + " ok");
            closePopup();
        });
        popup->resizeHeight();
        popup->setBackButtonDelegate({this, &Command::close});
        showPopup(popup);
    }

private:
    void close() {
        m_scene->tell(m_name + " key");
        closePopup();
    }

    PopupScene* m_scene;
    std::string m_name;
    bool m_hasPopup;
};

struct PopupChain : testing::Test {
    PopupChain() {
        scene = new PopupScene;
        runScreen(scene);
        stage.frames();
    }

    void add(const char* name, int priority, bool hasPopup = true) {
        scene->queue.addCommand(std::make_unique<Command>(scene, name, priority, hasPopup));
    }
    void wait(float seconds) {
        // One turn is one frame of 1/60 second, so 0.2 seconds are about 12 turns, and the queue
        // is polled after each.
        for (int i = 0; i < seconds * 60; ++i) {
            stage.frames();
            scene->queue.checkPopupExecuteEnd();
        }
    }

    Stage stage;
    PopupScene* scene;
};

TEST_F(PopupChain, ShowsOneAfterTheOtherByPriority) {
    // Added out of order on purpose: the numbers 1, 2 and 3 decide, not the order of adding.
    add("third", 3);
    add("first", 1);
    add("empty", 2, false);
    scene->addChild(scene->queue.createTouchStopLayer(-600, true), 5);
    scene->queue.showNextPopup();
    wait(kClosing);
    // The others must not start while the first popup is open.
    EXPECT_EQ(scene->take(), Events{"first"});

    const struct {
        const char* name;
        std::function<void()> act;
        Events events;
    } kSteps[] = {
        {"the stop layer keeps the scene's button", [this] { stage.tap(40, 40); }, {}},
        {"a second tap while it closes",
         [this] {
             // The first tap starts the closing. The second tap and the key meet a popup that is
             // on its way out, so "first ok" comes once and no "first key" follows.
             stage.tap(160, 240);
             stage.tap(160, 240);
             engine::Director::instance().keyBackClicked();
         },
         {"first ok", "first gone", "empty", "empty gone", "third"}},
        {"the back key, twice",
         [] {
             engine::Director::instance().keyBackClicked();
             engine::Director::instance().keyBackClicked();
         },
         {"third key", "third gone", "end"}},
        {"the key goes to the scene again",
         [] { engine::Director::instance().keyBackClicked(); },
         {"scene key"}},
        {"the stop layer stays until its owner takes it away", [this] { stage.tap(40, 40); }, {}},
        {"the scene's button",
         [this] {
             // The queue has ended by now, but the step before shows that the layer still keeps
             // the tap from the button; only this call clears the way.
             scene->queue.removeTouchStopLayer();
             stage.tap(40, 40);
         },
         {"scene"}},
    };
    for (const auto& step : kSteps) {
        // He looks at it first.
        engine::GLView::instance().cancelTouches();
        step.act();
        // Leaves time for one popup to close and for the next to open.
        wait(2 * kClosing);
        EXPECT_EQ(scene->take(), step.events) << step.name;
    }
}

TEST_F(PopupChain, SurvivesTheEndOfItsScreen) {
    add("first", 1);
    scene->queue.showNextPopup();
    wait(2 * kClosing);
    // Keeps the scene alive after the director drops it, so its events can still be read.
    const engine::Ref<PopupScene> kept = scene;
    stage.tap(160, 240);
    // Replaces the scene right after the tap, while the popup is still closing.
    engine::Director::instance().replaceScene(engine::Scene::create());
    stage.frames(30);
    // There is no "first gone": the closing was cut short, and the command has not been destroyed
    // while the scene is kept.
    EXPECT_EQ(scene->take(), (Events{"first", "first ok"}));
}

TEST_F(PopupChain, TakesItsOpenPopupAlong) {
    engine::Node* const scene = stage.scene();
    class Owner : public RZMultiPopupHelperListener {
    public:
        explicit Owner(engine::Node* node) : m_node(node) {}
        void addPopup(engine::Node* popup, std::optional<int>) override {
            popup->setPosition({160, 240});
            m_node->addChild(popup);
        }
        void showPopupEnd() override {}

    private:
        engine::Node* m_node;
    } owner(scene);
    auto queue = std::make_unique<Queue>();
    queue->setListener(&owner);
    auto help = std::make_unique<RZHelpPopupCommand>(1);
    int closed = 0;
    // Without pages the popup's button works at once, so a tap that reached it would count.
    help->setParameter({}, [&closed] { ++closed; });
    queue->addCommand(std::move(help));
    queue->showNextPopup();
    stage.seconds(kClosing);
    ASSERT_EQ(scene->getChildrenCount(), 1);
    // The popup's box is still needed after the queue has gone, so the test holds the popup
    // itself.
    const engine::Ref<engine::Node> popup = scene->getChildren()[0];
    EXPECT_EQ(popup->getBoundingBox().midX(), 160);
    // Destroying the queue takes its open popup along, so the tap on the button's place must not
    // call back.
    queue.reset();
    stage.tap(160, popup->getBoundingBox().y + 20);
    stage.seconds(kClosing);
    EXPECT_EQ(closed, 0);
}

// Everything lies at one place; the smallest priority number is asked first.
TEST(TouchPriorities, DecideWhoGetsATap) {
    enum Kind { BUTTON, LISTENING_BUTTON, STOP, STOP_WITH_HOLE, AREA };
    struct Given {
        const char* name;
        Kind kind;
        int priority;
    };
    // A smaller number can take the tap from a larger one: -300 beats -128, and a stop layer at
    // -600 silences a button at -500. An area answers every tap, while a button misses the second.
    // Where area and listening button both answer, the area is noted first although its number is
    // larger.
    const struct {
        std::vector<Given> layers;
        Events firstTap;
        // A button rests after a tap.
        Events secondTap;
    } kCases[] = {
        {{{"button", BUTTON, -128}}, {"button"}, {}},
        {{{"button", BUTTON, -128}, {"title", BUTTON, -300}}, {"title"}, {}},
        {{{"button", BUTTON, -128}, {"", STOP, -200}}, {}, {}},
        {{{"button", BUTTON, -128}, {"", STOP_WITH_HOLE, -200}}, {"button"}, {}},
        {{{"button", BUTTON, -128}, {"", STOP, -600}, {"popup", BUTTON, -601}}, {"popup"}, {}},
        {{{"", STOP, -600}, {"too low", BUTTON, -500}}, {}, {}},
        {{{"button", BUTTON, -128}, {"area", AREA, -700}}, {"area"}, {"area"}},
        // One that lets its touches pass: the area below it gets them too.
        {{{"area", AREA, 0}, {"listening", LISTENING_BUTTON, -128}},
         {"area", "listening"},
         {"area"}},
        // Of two menus that could take a finger, one does.
        {{{"other", BUTTON, -128}, {"listening", LISTENING_BUTTON, -129}}, {"listening"}, {}},
    };
    // The middle of kArea, as 80 + 40 / 2 = 100, so taps fall inside its rectangle.
    constexpr engine::Point kPlace{100, 100};
    const engine::Rect kArea(80, 80, 40, 40);
    Stage stage;
    paint("item.png", 80, 80, {255, 0, 0, 255});
    for (const auto& given : kCases) {
        engine::Scene* scene = stage.scene();
        Events events;
        for (const Given& layer : given.layers) {
            const auto tell = [&events, name = layer.name] { events.emplace_back(name); };
            engine::Layer* added = nullptr;
            if (layer.kind == BUTTON || layer.kind == LISTENING_BUTTON) {
                RZMenuItemSprite* item = RZMenuItemSprite::createWithFileName("item.png");
                item->setCallback(tell);
                item->setPosition(kPlace);
                // RZMenuEX is the listening kind: it acts on the tap and still lets the area below
                // it have the touch.
                added = layer.kind == BUTTON ? RZMenu::createWithItem(item)
                                             : RZMenuEX::createWithItem(item);
                added->setPosition({0, 0});
            } else if (layer.kind == AREA) {
                RZTouchLayer* area = RZTouchLayer::create(tell);
                area->setTouchRect(kArea);
                added = area;
            } else {
                RZTouchStopLayer* stop = RZTouchStopLayer::createTouchStopLayer();
                // With the empty rectangle the tap at kPlace is stopped. With kArea the same tap
                // lies in the hole and goes on to the button.
                stop->setTouchRect(layer.kind == STOP ? engine::Rect() : kArea);
                added = stop;
            }
            added->setTouchPriority(layer.priority);
            scene->addChild(added);
        }
        SCOPED_TRACE(testing::PrintToString(given.firstTap));
        stage.tap(kPlace.x, kPlace.y);
        // Empties the list at the same time, so the second tap is compared alone.
        EXPECT_EQ(std::exchange(events, {}), given.firstTap);
        stage.tap(kPlace.x, kPlace.y);
        EXPECT_EQ(events, given.secondTap);
    }
}

}  // namespace
