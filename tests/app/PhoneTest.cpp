/*
 * Tests the test phone itself: that it shares the process with tests that draw without it or end
 * the application, and that its scripts do what they say. The script tests read their outcome from
 * the listening layer, or from the exception a bad script throws.
 */
#include "phone/Phone.h"

#include <gmock/gmock.h>

#include "engine/Actions.h"
#include "engine/TextLabel.h"
#include "phone/Script.h"
#include "tests/app/ListeningScreen.h"
#include "tests/kit/Stage.h"

namespace {

using testing::ElementsAre;

TEST(TestPhoneTest, drawsAlsoAfterTestsThatHaveDrawnWithoutIt) {
    // The second round puts a Stage after the phone too, so both orders are covered.
    for (int i = 0; i < 2; ++i) {
        {
            // The Stage has to be gone before the phone draws, hence the inner block.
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
        // Red here would be a picture left over from the Stage.
        EXPECT_EQ(colorAt(*picture, 160, 240), "0000ff") << i;
    }
}

TEST(TestPhoneTest, goesOnAfterATestThatHasEndedTheApplication) {
    Phone& phone = testPhone();
    engine::Director::instance().runScene(engine::Scene::create());
    EXPECT_TRUE(phone.frame());
    engine::Director::instance().end();
    EXPECT_FALSE(phone.runUntil([] { return false; }, 1));
    // Asking for the phone again brings it back after the end. The reference from above is used
    // on, so it must still be the same object.
    testPhone();
    engine::Director::instance().runScene(engine::Scene::create());
    EXPECT_TRUE(phone.savePicture(phone.folder() + "/again.png"));
}

class PhoneTest : public ListeningScreen {};

TEST_F(PhoneTest, playsScripts) {
    // The empty command between the two semicolons is passed over.
    EXPECT_TRUE(playScript(m_phone, "tap 10 20; back;; wait 0.1; set store refuse"));
    EXPECT_THAT(m_layer->heard, ElementsAre("began 10 20", "ended 10 20", "back"));
    EXPECT_EQ(m_phone.get("store"), "refuse");
    // An unknown command, a missing coordinate, a word that is neither number nor quoted text, and
    // a folder that is not there.
    for (const char* script : {"jump", "tap 10", "tap here", "pause; shot /nowhere/a.png"}) {
        EXPECT_THROW(playScript(m_phone, script), std::runtime_error) << script;
    }
    // The last script had paused the phone before its picture failed.
    m_phone.resume();
}

TEST_F(PhoneTest, scriptsWaitForTextsAndTapThem) {
    engine::Node* const label = engine::TextLabel::create("出航する", "none", 20);
    label->setPosition({100, 300});
    // The label is in the scene from the start but hidden for a second, so the script must wait
    // for it to be visible, not just present.
    label->setVisible(false);
    m_layer->addChild(label);
    m_layer->runAction(engine::Sequence::create(
        {engine::Delay::create(1), engine::Call::create([=] { label->setVisible(true); })}));
    EXPECT_TRUE(playScript(m_phone, "wait \"出航する\"; tap \"出航する\""));
    EXPECT_THAT(m_layer->heard, ElementsAre("began 100 300", "ended 100 300"));
    // The number limits the wait for a text that never comes.
    EXPECT_THROW(playScript(m_phone, "tap \"港へ\" 0.1"), std::runtime_error);
}

}  // namespace
