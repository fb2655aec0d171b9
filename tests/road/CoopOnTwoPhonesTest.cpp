/*
 * Plays the event for two from both sides at once: a battle and a second meeting, a guest who
 * loses his line, a guest who leaves, and two players who meet by chance. Each test hands
 * playTogether a part for the left phone, the host where there is one, and a part for the right.
 * The parts run at the same time and are held together by look(): the first look of one meets the
 * first of the other, and so on. Whoever adds or moves a look on one side has to do so on the
 * other, too.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include "battle/actors/Battle.h"
#include "battle/run/BattleRun.h"
#include "phone/Screen.h"
#include "scenes/coop/CoopLobbyScene.h"
#include "scenes/coop/CoopRoomsScene.h"
#include "scenes/quest/QuestScene.h"
#include "tests/road/CoopFriend.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/multi_quest_event_room_matching.h"

namespace {

namespace lobby = rzresource::multi_quest_event_room_matching;

void turnPage(CoopFriend& self) {
    constexpr float kHeight = 180;
    self.phone.touchBegan(0, 240, kHeight);
    // Nine moves of 20 points, from 240 down to 80, with a frame after each, so that the page
    // follows a drag instead of seeing one jump. The finger is lifted at 60.
    for (float x = 240; x > 60; x -= 20) {
        self.phone.touchMoved(0, x, kHeight);
        self.rest(1.0 / 60);
    }
    self.phone.touchEnded(0, 60, kHeight);
    self.rest(1);
}

// Then they meet once more, and the host kills the game.
TEST(CoopOnTwoPhonesTest, FightTogetherAndComeBack) {
    playTogether(
        "coop-phones",
        [](CoopFriend& self) {
            self.openEvent();
            self.makeRoom();
            self.seesPartner();
            self.look();
            self.departs();
            self.rest(1.5);
            self.look();
            EXPECT_TRUE(self.fight());
            self.rest(1.5);
            self.look();
            self.comesBack();
            // Wiped before the fourth look, while the guest calls findRoom() only after his
            // fourth. So he can't take the code of the first room for that of the second.
            self.forgetRoom();
            self.look();
            self.makeRoom();
            self.seesPartner();
            self.look();
            // The host goes while the room is still open, and that is what the guest is told of
            // next. The guest's sixth look has no partner and passes because the host is marked as
            // gone.
            endOwnProcess();
        },
        [](CoopFriend& self) {
            self.openEvent();
            self.findRoom();
            self.seesPartner();
            self.look();
            // The crew that he sees plays.
            turnPage(self);
            self.tap(lobby::READY_STR);
            // He has turned one page, so the battle has to run with the crew at position 2, not
            // with the first.
            EXPECT_TRUE(self.until([] {
                auto* const battle = RZScene<Quest::QuestScene>::current();
                return battle && battle->run().battle->quest.deckPosition == 2;
            }));
            self.rest(1.5);
            self.look();
            EXPECT_TRUE(self.fight());
            self.rest(1.5);
            self.look();
            self.comesBack();
            self.look();
            self.findRoom();
            self.seesPartner();
            self.look();
            const std::string told = lobby::DISSOLVED_ROOM;
            // Only the first line of the text is looked for. Without a line break find() gives
            // npos, and substr() then takes the whole text.
            EXPECT_TRUE(self.until([&] { return isShown(told.substr(0, told.find('\n'))); }));
            self.rest(0.5);
            self.look();
            self.tap(rzresource::common::OK_STR);
            self.comesTo<CoopRoomsScene>();
        });
}

void seesGuestGo(CoopFriend& self) {
    self.openEvent();
    self.makeRoom();
    self.seesPartner();
    self.look();
    // This means something only after seesPartner(): before the guest has come, his name is
    // missing as well, and the wait would end at once.
    EXPECT_TRUE(self.until([] { return !isShown(kNames[RIGHT]); }));
}

// Nobody hears of the guest any more: his place is free again.
TEST(CoopOnTwoPhonesTest, AGuestIsCutOff) {
    playTogether(
        "coop-guest-gone",
        [](CoopFriend& self) {
            seesGuestGo(self);
            self.rest(1);
            self.look();
            self.phone.backKey();
            self.rest(1);
            self.tap(rzresource::common::YES_STR);
            self.comesTo<CoopRoomsScene>();
        },
        [](CoopFriend& self) {
            self.openEvent();
            self.findRoom();
            self.seesPartner();
            self.look();
            // Comes after the look, so the guest is still in the room when the host reaches that
            // mark, and vanishes only afterwards.
            self.cutOff();
            const std::string told = rzresource::initialize::RETRY_UNDER_GOOD_NETWORK_CONDITION;
            EXPECT_TRUE(self.until([&] { return isShown(told.substr(0, told.find('\n'))); }));
            self.rest(0.5);
            self.look();
        });
}

// The host has put his phone down, and sees him go.
TEST(CoopOnTwoPhonesTest, AReadyGuestLeaves) {
    playTogether(
        "coop-guest-leaves",
        [](CoopFriend& self) {
            seesGuestGo(self);
            self.look();
            EXPECT_TRUE(RZScene<CoopLobbyScene>::current());
        },
        [](CoopFriend& self) {
            self.openEvent();
            self.findRoom();
            self.seesPartner();
            self.tap(lobby::READY_STR);
            const std::string question = lobby::CONFIRM_LEAVE_ROOM;
            // The mark itself lets time pass: each try is 300 frames of rest, the back key and 60
            // frames more, until the question shows.
            EXPECT_TRUE(self.until([&] {
                // Within the first seconds he takes it back.
                self.rest(5);
                self.phone.backKey();
                self.rest(1);
                return isShown(question);
            }));
            // Meets the host's look within seesGuestGo(), so the guest doesn't leave before the
            // host has seen him.
            self.look();
            self.tap(rzresource::common::YES_STR);
            self.comesTo<CoopRoomsScene>();
            // Meets the host's second look, which he reaches only once the guest's name has
            // disappeared.
            self.look();
        });
}

// Both sides play this same part: nobody makes a room or passes on a code, and the battle counts
// only when it has a partner in it.
void playWithAnybody(CoopFriend& self) {
    self.openEvent();
    self.chooseQuest();
    self.tap(44, 82);
    EXPECT_TRUE(self.until([] {
        auto* const battle = RZScene<Quest::QuestScene>::current();
        return battle && battle->run().partner;
    }));
    self.rest(2);
    self.look();
}

TEST(CoopOnTwoPhonesTest, MeetByChance) {
    playTogether("coop-chance", playWithAnybody, playWithAnybody);
}

}  // namespace
