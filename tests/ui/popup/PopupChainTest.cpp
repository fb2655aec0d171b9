#include <gtest/gtest.h>

#include "engine/Director.h"
#include "tests/kit/Stage.h"
#include "ui/popup/RZMultiPopupHelper.h"
#include "ui/popup/RZPopupHelperPopup.h"
#include "ui/scene/RZScene.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace {

using Events = std::vector<std::string>;

constexpr int kSceneButton = 1;
constexpr float kClosing = 0.2f;

class Queue : public RZMultiPopupHelper {
public:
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
        addChild(popup, 10);
    }
    void showPopupEnd() override { tell("end"); }
    void keyBackClickedForScene() override {
        if (queue.isShowPopup()) {
            queue.backKeyPressed();
        } else {
            tell("scene key");
        }
    }

    void tell(const std::string& event) { events.push_back(event); }
    Events take() { return std::exchange(events, {}); }

    Queue queue;
    Events events;
};

class Command : public RZMultiPopupCommand {
public:
    Command(PopupScene* scene, std::string name, int priority, bool hasPopup = true)
        : RZMultiPopupCommand(priority),
          m_scene(scene),
          m_name(std::move(name)),
          m_hasPopup(hasPopup) {
        setTouchPriority(-601);
    }
    ~Command() override { m_scene->tell(m_name + " gone"); }

    void execute() override {
        m_scene->tell(m_name);
        if (!m_hasPopup) {
            showPopup(nullptr);
            return;
        }
        RZPopupHelperPopup* popup = RZPopupHelperPopup::create();
        popup->setMenuButtonPriority(getTouchPriority());
        popup->setAnchorPoint({0.5f, 0.5f});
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
    void close() { closePopup(); }

    PopupScene* m_scene;
    std::string m_name;
    bool m_hasPopup;
};

struct PopupChain : testing::Test {
    PopupChain() {
        scene = new PopupScene;
        engine::Director::instance().runScene(RZSceneBase::createLtSceneBaseScene(scene));
        stage.frames();
    }

    void add(const char* name, int priority, bool hasPopup = true) {
        scene->queue.addCommand(std::make_unique<Command>(scene, name, priority, hasPopup));
    }
    void wait(float seconds) {
        for (int i = 0; i < seconds * 60; ++i) {
            stage.frames();
            scene->queue.checkPopupExecuteEnd();
        }
    }

    Stage stage;
    PopupScene* scene;
};

TEST_F(PopupChain, ShowsOneAfterTheOtherByPriority) {
    add("third", 3);
    add("first", 1);
    add("empty", 2, false);
    scene->addChild(scene->queue.createTouchStopLayer(-600, true), 5);
    scene->queue.showNextPopup();
    wait(kClosing);
    EXPECT_EQ(scene->take(), Events{"first"});

    const struct {
        const char* name;
        std::function<void()> act;
        Events events;
    } kSteps[] = {
        {"the stop layer keeps the scene's button", [this] { stage.tap(40, 40); }, {}},
        {"a second tap while it closes",
         [this] {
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
         {"third gone", "end"}},
        {"the key goes to the scene again",
         [] { engine::Director::instance().keyBackClicked(); },
         {"scene key"}},
        {"the stop layer stays until its owner takes it away", [this] { stage.tap(40, 40); }, {}},
        {"the scene's button",
         [this] {
             scene->queue.removeTouchStopLayer();
             stage.tap(40, 40);
         },
         {"scene"}},
    };
    for (const auto& step : kSteps) {
        step.act();
        wait(2 * kClosing);
        EXPECT_EQ(scene->take(), step.events) << step.name;
    }
}

TEST_F(PopupChain, SurvivesTheEndOfItsScreen) {
    add("first", 1);
    scene->queue.showNextPopup();
    wait(kClosing);
    const engine::Ref<PopupScene> kept = scene;
    stage.tap(160, 240);
    engine::Director::instance().replaceScene(engine::Scene::create());
    stage.frames(30);
    EXPECT_EQ(scene->take(), (Events{"first", "first ok"}));
}

}  // namespace
