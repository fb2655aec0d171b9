#include <gmock/gmock.h>

#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/NotificationCenter.h"
#include "engine/Scene.h"
#include "engine/TextLabel.h"
#include "framework/platform/AppBridge.h"
#include "phone/Script.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"

namespace {

using testing::ElementsAre;

// Writes down what reaches it.
class ListeningLayer : public engine::ColorLayer {
public:
    bool init() override {
        engine::ColorLayer::initWithColor({0, 80, 160, 255});
        setTouchMode(engine::TouchMode::OneByOne);
        setTouchEnabled(true);
        setKeyEnabled(true);
        auto& center = engine::NotificationCenter::instance();
        center.addObserver(this, &ListeningLayer::paused, engine::kEventComeToBackground);
        center.addObserver(this, &ListeningLayer::resumed, engine::kEventComeToForeground);
        return true;
    }

    std::vector<std::string> heard;

private:
    void note(const char* what, engine::Touch* touch) {
        const engine::Point& at = touch->getLocation();
        heard.push_back(std::string(what) + " " + std::to_string(std::lround(at.x)) + " " +
                        std::to_string(std::lround(at.y)));
    }
    bool ccTouchBegan(engine::Touch* touch) override {
        note("began", touch);
        return true;
    }
    void ccTouchMoved(engine::Touch* touch) override { note("moved", touch); }
    void ccTouchEnded(engine::Touch* touch) override { note("ended", touch); }
    void keyBackClicked() override { heard.push_back("back"); }
    void paused(engine::Object*) { heard.push_back("paused"); }
    void resumed(engine::Object*) { heard.push_back("resumed"); }
};

TEST(PhoneTest, drawsAlsoAfterTestsThatHaveDrawnWithoutIt) {
    for (int i = 0; i < 2; ++i) {
        {
            Stage stage;
            stage.scene()->addChild(engine::ColorLayer::create({255, 0, 0, 255}));
            EXPECT_EQ(colorAt(*stage.picture(), 160, 240), "ff0000");
        }
        Phone& phone = testPhone();
        engine::Scene* const scene = engine::Scene::create();
        scene->addChild(engine::ColorLayer::create({0, 0, 255, 255}));
        engine::Director::instance().runScene(scene);
        const std::string path = phone.folder() + "/screen.png";
        ASSERT_TRUE(phone.savePicture(path));
        const engine::Ref<engine::Image> picture = engine::Image::createFromFile(path);
        EXPECT_EQ(colorAt(*picture, 160, 240), "0000ff") << i;
    }
}

TEST(PhoneTest, goesOnAfterATestThatHasEndedTheApplication) {
    Phone& phone = testPhone();
    engine::Director::instance().runScene(engine::Scene::create());
    EXPECT_TRUE(phone.frame());
    engine::Director::instance().end();
    EXPECT_FALSE(phone.runUntil([] { return false; }, 1));
    testPhone();
    engine::Director::instance().runScene(engine::Scene::create());
    EXPECT_TRUE(phone.savePicture(phone.folder() + "/again.png"));
}

class GameRendererTest : public testing::Test {
protected:
    GameRendererTest() {
        engine::Scene* const scene = engine::Scene::create();
        m_layer = engine::make<ListeningLayer>();
        scene->addChild(m_layer);
        engine::Director& director = engine::Director::instance();
        director.getRunningScene() ? director.replaceScene(scene) : director.runScene(scene);
        m_phone.frame();
        // Nobody has tapped before it.
        engine::GLView::instance().cancelTouches();
    }

    Phone& m_phone = testPhone();
    engine::Ref<ListeningLayer> m_layer;
};

TEST_F(GameRendererTest, bringsTouchesAndTheBackKeyToTheScene) {
    m_phone.touchBegan(0, 10, 20);
    m_phone.touchMoved(0, 310, 470);
    m_phone.touchEnded(0, 310, 470);
    m_phone.backKey();
    EXPECT_THAT(m_layer->heard,
                ElementsAre("began 10 20", "moved 310 470", "ended 310 470", "back"));
}

TEST_F(GameRendererTest, bringsTouchesToAScreenThatHasJustBegun) {
    setUserInteractionEnabled(false, 999);
    m_phone.tap(10, 20);
    EXPECT_THAT(m_layer->heard, ElementsAre("began 10 20", "ended 10 20"));
}

TEST_F(GameRendererTest, playsScripts) {
    EXPECT_TRUE(playScript(m_phone, "tap 10 20; back;; wait 0.1; set store refuse"));
    EXPECT_THAT(m_layer->heard, ElementsAre("began 10 20", "ended 10 20", "back"));
    EXPECT_EQ(m_phone.get("store"), "refuse");
    for (const char* script : {"jump", "tap 10", "tap here", "pause; shot /nowhere/a.png"}) {
        EXPECT_THROW(playScript(m_phone, script), std::runtime_error) << script;
    }
    m_phone.resume();
}

TEST_F(GameRendererTest, scriptsWaitForTextsAndTapThem) {
    engine::Node* const label = engine::TextLabel::create("出航する", "none", 20);
    label->setPosition({100, 300});
    label->setVisible(false);
    m_layer->addChild(label);
    m_layer->runAction(engine::Sequence::create(
        {engine::Delay::create(1), engine::Call::create([=] { label->setVisible(true); })}));
    EXPECT_TRUE(playScript(m_phone, "wait \"出航する\"; tap \"出航する\""));
    EXPECT_THAT(m_layer->heard, ElementsAre("began 100 300", "ended 100 300"));
    EXPECT_THROW(playScript(m_phone, "tap \"港へ\" 0.1"), std::runtime_error);
}

TEST_F(GameRendererTest, bringsBackWhatWasOnTheScreenBeforeAPause) {
    engine::Node* const label = engine::TextLabel::create("海賊", "none", 40);
    label->setPosition({160, 240});
    m_layer->addChild(label);
    const std::string before = m_phone.folder() + "/before.png";
    const std::string after = m_phone.folder() + "/after.png";
    ASSERT_TRUE(m_phone.savePicture(before));
    m_phone.pause();
    m_phone.frame();
    m_phone.resume();
    ASSERT_TRUE(m_phone.savePicture(after));
    EXPECT_THAT(m_layer->heard, ElementsAre("paused", "resumed"));
    EXPECT_EQ(readFile(before), readFile(after));
}

}  // namespace
