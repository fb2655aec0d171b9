/*
 * Walks one phone through the event for two and takes pictures on the way; the second test also
 * checks what raising a captain has changed. Both start from the home screen in a process and a
 * device folder of their own. Taps go to fixed points, which hold only on the screen that the
 * steps before have led to, so a step can't be moved or dropped alone.
 */
#include <gtest/gtest.h>

#include "data/character/CharacterDataFactory.h"
#include "data/user/UserCurrencies.h"
#include "phone/Screen.h"
#include "scenes/home/MyPageScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/road/Player.h"
#include "ui/character/CharacterVisit.h"

namespace {

// The screen has twice the width and height of those in CoopFriend, yet the event is opened by
// taps at the same points.
struct CoopPlayer : Player {
    explicit CoopPlayer(const std::string& device) : Player(device, 640, 960, "veteran") {}

    // Lets the game run for 1.5 seconds first, so that the picture shows the new screen and not
    // the way to it.
    void see(const std::string& name) {
        phone.run(1.5);
        look("coop-" + name);
    }
};

// Through all that there is of the event for two, up to the lobby and back.
TEST(CoopRoadTest, LeadsThroughTheEvent) {
    inOwnProcess([] {
        const DeviceFolder device;
        CoopPlayer self(device.path());
        EXPECT_TRUE(self.comesHome());
        self.tap(35, 24);
        self.see("menu");
        self.tap(160, 158);
        self.see("top");
        self.tap(46, 131);
        self.see("rules");
        self.goBack();
        self.tap(160, 148);
        self.see("quests");
        self.tap(262, 318);
        self.see("quest-details");
        self.goBack();
        self.tap(178, 389);
        self.see("event-quests");
        self.tap(62, 389);
        self.tap(110, 330);
        self.see("rooms");
        self.tap(160, 82);
        self.see("new-room");
        EXPECT_TRUE(self.press("作成"));
        self.see("lobby-alone");
        self.tap(40, 396);
        self.see("lobby-code");
        // In the lobby going back brings up a question first, which is answered two steps further
        // on.
        self.goBack();
        self.see("lobby-leave");
        EXPECT_TRUE(self.press("はい"));
        self.see("rooms-again");
        // Two steps, from the rooms past the quests to the top of the event, where the next tap
        // belongs.
        self.goBack();
        self.goBack();
        self.tap(42, 190);
        self.see("friends");
        self.tap(44, 82);
        self.see("passcode");
        self.goBack();
        self.goBack();
        self.tap(270, 131);
        self.see("crews");
        self.goBack();
        self.tap(276, 190);
        self.see("captains");
    });
}

// A captain for two is made, and raised.
TEST(CoopRoadTest, ReleasesAndRaisesACaptain) {
    inOwnProcess([] {
        const DeviceFolder device;
        CoopPlayer self(device.path());
        EXPECT_TRUE(self.comesHome());
        // Character 2 is asked about first and released as a captain; character 1 takes the other
        // branch and is raised.
        for (const uint64_t id : {2, 1}) {
            CharacterVisit visit = CharacterVisit::box().of(id);
            visit.from = CharacterVisit::From::Coop;
            // The next line uses the scene without a check, so the test has to stop here if it
            // isn't there. From the second round on, it is the goBack() at the end of the loop
            // that leads home.
            ASSERT_TRUE(self.waitFor([] { return RZScene<MyPageScene>::current(); }));
            EXPECT_TRUE(visit.open(*RZScene<MyPageScene>::current()));
            const std::string name = "captain-" + std::to_string(id);
            self.see(name);
            // Taps again until the question shows, since one tap may come too early.
            EXPECT_TRUE(self.tapUntil(160, 86, [] { return isShown("はい"); }));
            self.see(name + "-growth");
            if (id == 2) {
                EXPECT_TRUE(self.press("はい"));
                self.see(name + "-released");
            } else {
                // Ten taps on one point choose how much is raised, and the answer below spends it
                // at once: the level ends at 2 and 2000 medals are left.
                for (int i = 0; i < 10; ++i) {
                    self.tap(279, 299, 0.3);
                }
                self.see(name + "-chosen");
                self.tap("はい", 0.6);
                self.see(name + "-rising");
                self.tap(200, 423);
                self.see(name + "-figures");
                EXPECT_TRUE(self.press("いいえ"));
                self.see(name + "-raised");
                // Asks the game's data instead of the screen, so a raise that was only shown would
                // fail here.
                EXPECT_EQ(CharacterDataFactory::createHoldCharacter(1)->coopLeaderSkillLevel, 2);
                EXPECT_EQ(UserCurrencies::getCoopMedalQuantity(), 2000);
            }
            self.goBack();
        }
    });
}

}  // namespace
