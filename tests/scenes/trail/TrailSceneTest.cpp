/*
 * Opens the trail's top scene inside a Screen and taps from there to the map, its first choice and
 * the rewards, taking a picture at each stop.
 */
#include <gmock/gmock.h>

#include "app/Screens.h"
#include "data/trail/TrailGuides.h"
#include "data/trail/TrailRun.h"
#include "data/trail/TrailTop.h"
#include "phone/Screen.h"
#include "scenes/trail/TrailMapScene.h"
#include "scenes/trail/TrailTopScene.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct TrailSceneTest : FrameTest {
    TrailSceneTest() {
        addSampleRows();
        // TrailRun and TrailGuides are singletons that outlive a test, so an earlier run is ended
        // and the guides are marked as shown before the screen is built.
        TrailRun::getInstance().end();
        for (int guide = 0; guide <= static_cast<int>(TrailGuide::BattleLost); ++guide) {
            TrailGuides::getInstance().setShown(static_cast<TrailGuide>(guide));
        }
        screen = show(new Screen);
    }
    template <class Scene>
    Scene* open(Scene* scene) {
        screen->topScene(scene);
        return scene;
    }
    bool isWaitingFor(const std::string& text) {
        return phone.runUntil([&text] { return isShown(text); }, 30);
    }

    Screen* screen;
};

}  // namespace

TEST_F(TrailSceneTest, shows) {
    TrailTopScene* const top = open(new TrailTopScene);
    phone.run(6);
    look("trail-top-new");
    phone.tap(160, 52);
    phone.run(2);
    look("trail-top");
    EXPECT_FALSE(top->isBusy());
    phone.tap(70, 136);
    phone.run(8);
    look("trail-map");
    EXPECT_TRUE(isWaitingFor("どちらに進む？"));
    look("trail-map-select");
    phone.tap(154, 189);
    phone.run(4);
    look("trail-rewards");
}
