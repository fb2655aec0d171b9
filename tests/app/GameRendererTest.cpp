/*
 * Drives the phone with touches, the back key and a pause, and compares what the listening layer
 * has written down. The fixture has put that layer on the screen before a test body starts.
 */
#include <gmock/gmock.h>

#include "engine/TextLabel.h"
#include "framework/platform/AppBridge.h"
#include "tests/app/ListeningScreen.h"
#include "tests/kit/DeviceFolder.h"

namespace {

using testing::ElementsAre;

class GameRendererTest : public ListeningScreen {};

TEST_F(GameRendererTest, bringsTouchesAndTheBackKeyToTheScene) {
    m_phone.touchBegan(0, 10, 20);
    m_phone.touchMoved(0, 310, 470);
    m_phone.touchEnded(0, 310, 470);
    m_phone.backKey();
    EXPECT_THAT(m_layer->heard,
                ElementsAre("began 10 20", "moved 310 470", "ended 310 470", "back"));
}

TEST_F(GameRendererTest, bringsTouchesToAScreenThatHasJustBegun) {
    // Input is switched off before the tap, and yet both its touches have to arrive.
    setUserInteractionEnabled(false, 999);
    m_phone.tap(10, 20);
    EXPECT_THAT(m_layer->heard, ElementsAre("began 10 20", "ended 10 20"));
}

TEST_F(GameRendererTest, bringsBackWhatWasOnTheScreenBeforeAPause) {
    engine::Node* const label = engine::TextLabel::create("海賊", "none", 40);
    label->setPosition({160, 240});
    m_layer->addChild(label);
    const std::string before = m_phone.folder() + "/before.png";
    const std::string after = m_phone.folder() + "/after.png";
    ASSERT_TRUE(m_phone.savePicture(before));
    m_phone.pause();
    // A frame is run in the midst of the pause as well.
    m_phone.frame();
    m_phone.resume();
    ASSERT_TRUE(m_phone.savePicture(after));
    EXPECT_THAT(m_layer->heard, ElementsAre("paused", "resumed"));
    // Compares the files byte by byte, so the label and the background must be drawn exactly as
    // before.
    EXPECT_EQ(readFile(before), readFile(after));
}

}  // namespace
