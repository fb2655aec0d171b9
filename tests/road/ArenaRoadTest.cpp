#include <gmock/gmock.h>

#include "data/arena/ArenaPlayer.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/road/Player.h"
#include "text/common.h"
#include "text/zurovez_eraro_result.h"
#include "text/zurovez_eraro_top.h"

namespace {

namespace result = rzresource::zurovez_eraro_result;
namespace top = rzresource::zurovez_eraro_top;

// Of the season before the one that runs at noon.
constexpr int kLastExhibition = 14;

// By the footer, past what is told of parts of the game that have opened.
void openArena(Player& player) {
    const auto tapAndWait = [&player](float x, float y, double seconds) {
        player.phone.tap(x, y);
        player.phone.run(seconds);
    };
    for (int i = 0; i < 4; ++i) {
        tapAndWait(160, 240, 1);
    }
    tapAndWait(285, 24, 3);
    for (int i = 0; i < 3; ++i) {
        tapAndWait(160, 190, 2);
    }
    tapAndWait(158, 331, 4);
}

}  // namespace

// Waits for seconds instead of marks, which a slow machine outlasts.
TEST(Arena, DISABLED_TellsWhatHasHappenedMeanwhile) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        EXPECT_TRUE(player.comesHome());
    });
    inOwnProcess([&] {
        Player player(device.path());
        player.server.world().player(1).notes["arena"] = {{"stage", kLastExhibition},
                                                          {"tickets", 12},
                                                          {"points", 120},
                                                          {"ranking", 3},
                                                          {"wins", 4},
                                                          {"grade", 6},
                                                          {"used", 0},
                                                          {"day", 0},
                                                          {"left", true},
                                                          {"crews", sample::Json::object()}};
        const auto closeBy = [&](float y) {
            player.phone.tap(162, y);
            player.phone.run(2);
        };
        const auto press = [&](const std::string& button) {
            EXPECT_TRUE(player.waitFor([&] { return tapText(player.phone, button); })) << button;
            player.phone.run(2);
        };
        ASSERT_TRUE(player.goesOnUntil([] { return isShown(result::GET_GRADE); }));
        player.phone.run(2);
        player.look("arena-season-result");
        closeBy(76);
        player.look("arena-season-grade");
        closeBy(122);
        player.look("arena-season-rewards");
        EXPECT_TRUE(isShown(result::RANKING_REWARD_RECIEVE_POPUP_CONGRATS1));
        closeBy(78);
        ASSERT_TRUE(player.comesHome());

        openArena(player);
        player.look("arena-season-start");
        player.takeRequests();
        closeBy(50);
        player.look("arena-defences");
        closeBy(50);
        player.look("arena-defence-tickets");
        press(rzresource::common::OK_STR);
        player.look("arena-lost-fight");
        press(top::DEFENSE_SUCCESS_POPUP_BUTTON);
        player.look("arena-home");
        EXPECT_EQ(ArenaPlayer::getInstance().getTickets(), 12 + 2 + 1);
        // Each was settled by itself, and is told once.
        EXPECT_THAT(
            player.takeRequests(),
            testing::IsSupersetOf({"POST /zurovez_eraro_stages/update_changing_effect",
                                   "POST /zurovez_eraro/add_defense_battle_win_pirates_ticket"}));
        player.phone.tap(160, 24);
        ASSERT_TRUE(player.comesHome());
        openArena(player);
        player.look("arena-home-again");
        EXPECT_THAT(player.takeRequests(),
                    testing::Not(testing::Contains(testing::HasSubstr("add_defense"))));
    });
}
