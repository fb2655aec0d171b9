#include <gtest/gtest.h>

#include "data/character/CharacterDataFactory.h"
#include "phone/Screen.h"
#include "scenes/coop/CoopTopScene.h"
#include "scenes/home/MyPageScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/road/Player.h"
#include "ui/character/CharacterVisit.h"

namespace {

struct CoopPlayer : Player {
    explicit CoopPlayer(const std::string& device) : Player(device, 640, 960, "veteran") {}

    void see(const std::string& name) {
        phone.run(1.5);
        look("coop-" + name);
    }
    void tap(float x, float y) {
        phone.tap(x, y);
        phone.run(1.5);
    }
    void tap(const std::string& text) {
        EXPECT_TRUE(phone.runUntil([this, &text] { return tapText(phone, text); }, 10)) << text;
        phone.run(1.5);
    }
};

// Through all that there is of the event for two, up to the lobby and back.
TEST(CoopRoadTest, LeadsThroughTheEvent) {
    inOwnProcess([] {
        const DeviceFolder device;
        CoopPlayer self(device.path());
        EXPECT_TRUE(self.comesHome());
        RZScene<MyPageScene>::current()->topScene(new CoopTopScene);
        self.see("top-0");
        self.see("top-1");
        self.tap(160, 240);
        self.see("quests");
    });
}

}  // namespace
