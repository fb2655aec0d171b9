/*
 * Checks the debug aids on a test stage: the log and frame figures, the clock laid over the scene,
 * and the picture grabbed from the screen. Each test builds its own Stage and steps it by hand.
 * The results hang on the number of frames and the held clock, not on real time.
 */
#include <gtest/gtest.h>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "framework/core/Clock.h"
#include "framework/ui/diagnosis/DebugClockLayer.h"
#include "framework/ui/diagnosis/WNAppStatusLayer.h"
#include "framework/ui/diagnosis/WNGrab.h"
#include "tests/kit/Stage.h"

using lussetApp::ui::WNAppStatusLayer;
using lussetApp::ui::WNGrab;

namespace {

TEST(StatusLayer, KeepsTheNewestLinesAndTheFigures) {
    Stage stage;
    WNAppStatusLayer* layer = WNAppStatusLayer::create("", 2);
    stage.scene()->addChild(layer);
    layer->setUpdateTiming(2);
    stage.frames(1);
    EXPECT_EQ(layer->getInfo(WNAppStatusLayer::FRAME_RATE)->getString(), "");
    stage.frames(1);
    EXPECT_EQ(layer->getInfo(WNAppStatusLayer::FRAME_RATE)->getString(),
              "fps=60 max=60 min=60 avg=60");
    for (const char* line : {"one", "two", "three"}) {
        layer->addLog(WNAppStatusLayer::GREEN, line);
    }
    EXPECT_EQ(layer->getLog(), (std::vector<std::string>{"two", "three"}));
}

TEST(DebugClock, OneClockTellsTheTimesAndTheQuietHours) {
    using lussetApp::ui::DebugClockLayer;
    Stage stage;
    stage.scene();
    const auto line = [](size_t index) {
        auto* clock = dynamic_cast<DebugClockLayer*>(engine::Director::instance().getOverlayNode());
        return clock ? clock->getLines()[index] : "";
    };
    // Microseconds: 1,700,000,000 seconds after the start of 1970 is 22:13:20 UTC on 14 November
    // 2023.
    Clock::hold(1'700'000'000'000'000);
    DebugClockLayer::overlay();
    // The second call must not stack another clock: a single unoverlay() below has to leave no
    // overlay node.
    DebugClockLayer::overlay();
    stage.frames(1);
    EXPECT_EQ(line(0), "[UTC] 2023/11/14 22:13:20");
    int changes = 0;
    std::string last = line(3);
    // Twenty-four steps of an hour go once round the day, so the line turns on once and off once
    // wherever the device's day begins: 2 changes.
    for (int hour = 0; hour < 24; ++hour) {
        Clock::advance(3'600'000'000);
        stage.frames(1);
        changes += std::exchange(last, line(3)) != line(3);
        const int deviceHour = std::stoi(line(2).substr(17, 2));
        EXPECT_EQ(last == "push disable : x ", deviceHour < 7) << line(2);
    }
    EXPECT_EQ(changes, 2);
    DebugClockLayer::unoverlay();
    EXPECT_FALSE(engine::Director::instance().getOverlayNode());
    Clock::release();
}

TEST(Grab, ShowsTheScreenTheRightWayUp) {
    Stage stage;
    const engine::Size window{320, 240};
    stage.scene()->addChild(engine::ColorLayer::create({255, 0, 0, 255}, window));
    stage.frames(1);
    const engine::Ref<engine::Image> picture = WNGrab::grab();
    ASSERT_TRUE(picture);
    const engine::Size& frame = engine::GLView::instance().getFrameSize();
    EXPECT_EQ(picture->getWidth(), static_cast<int>(frame.width));
    const size_t middle = picture->getWidth() / 2;
    // Rows run from the top, four bytes a pixel with red first. The layer lies at the bottom, so
    // the first row has no red; an upside-down grab would swap the two values.
    const size_t last = size_t(picture->getHeight() - 1) * picture->getWidth() + middle;
    EXPECT_EQ(picture->getPixels()[middle * 4], 0);
    EXPECT_EQ(picture->getPixels()[last * 4], 255);
}

}  // namespace
