#include <gtest/gtest.h>

#include "engine/GLView.h"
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
    const size_t last = size_t(picture->getHeight() - 1) * picture->getWidth() + middle;
    EXPECT_EQ(picture->getPixels()[middle * 4], 0);
    EXPECT_EQ(picture->getPixels()[last * 4], 255);
}

}  // namespace
