/*
 * Plays a visit to the arena on a simulated phone against a sample server whose notes tell of a
 * finished season. A first process only brings a new player home; the second starts from the same
 * DeviceFolder and finds what the first left there. Visitor adds the arena's taps to Player, and
 * its helpers return whether the awaited screen came, so that a test can stop at the step that
 * failed.
 */
#include <gmock/gmock.h>

#include "data/user/HeldTickets.h"
#include "phone/Screen.h"
#include "sample/server/World.h"
#include "scenes/arena/ArenaHomeScene.h"
#include "scenes/home/MyPageScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/road/Player.h"
#include "text/common.h"
#include "text/zurovez_eraro_result.h"
#include "text/zurovez_eraro_top.h"
#include "ui/frame/RZCommonMenu.h"

namespace {

namespace result = rzresource::zurovez_eraro_result;
namespace top = rzresource::zurovez_eraro_top;

// Of the season before the one that runs at noon.
constexpr int kLastExhibition = 14;

struct Visitor : Player {
    using Player::Player;

    // Films have their button only after a while.
    bool closesBy(float y, const std::string& next) {
        return tapUntil(162, y, [&] { return isShown(next); });
    }
    // By the footer, past what is told of parts of the game that have opened.
    bool opensArena() {
        // Home must be the current scene here, since the footer is taken from it.
        const auto* home = RZScene<MyPageScene>::current();
        FooterOverlays& menus = home->getCommonMenu()->getFooter().getOverlays();
        // The order matters: the overlay opens, comes to rest, and only then is its entry tapped,
        // because the place (158, 331) holds for a menu that has stopped moving.
        return tapUntil(285, 24, [&] { return menus.isOpen(FOOTER_OVERLAY_ARENA); }) &&
               waitFor([&] { return !menus.isMoving(); }) &&
               tapUntil(158, 331, [] { return RZScene<ArenaHomeScene>::current(); });
    }
    // All has been told, and the footer answers again.
    bool leavesArena() {
        return tapUntil(160, 24, [] { return RZScene<MyPageScene>::current(); }) && comesHome();
    }
};

}  // namespace

TEST(Arena, TellsWhatHasHappenedMeanwhile) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Player player(device.path());
        EXPECT_TRUE(player.comesHome());
    });
    inOwnProcess([&] {
        Visitor player(device.path());
        // Written before the game takes its first steps, so that it learns of the old season on
        // its way home.
        player.server.world().player(1).notes["arena"] = {{"stage", kLastExhibition},
                                                          {"tickets", 12},
                                                          {"points", 120},
                                                          {"ranking", 3},
                                                          {"wins", 4},
                                                          {"grade", 6},
                                                          {"used", 0},
                                                          {"day", 0},
                                                          {"left", {{"points", 5}, {"tickets", 1}}},
                                                          {"crews", sample::Json::object()}};
        ASSERT_TRUE(player.goesOnUntil([] { return isShown(result::GET_GRADE); }));
        player.look("arena-season-result");
        ASSERT_TRUE(player.tapUntil(162, 76, [] { return !isShown(result::GET_GRADE); }));
        player.look("arena-season-grade");
        ASSERT_TRUE(player.closesBy(122, result::RANKING_REWARD_RECIEVE_POPUP_CONGRATS1));
        player.look("arena-season-rewards");
        ASSERT_TRUE(player.tapUntil(
            162, 78, [] { return !isShown(result::RANKING_REWARD_RECIEVE_POPUP_CONGRATS1); }));
        ASSERT_TRUE(player.comesHome());

        ASSERT_TRUE(player.opensArena());
        // Drops the requests made so far; those checked below then belong to this visit.
        player.takeRequests();
        ASSERT_TRUE(player.closesBy(50, rzresource::common::OK_STR));
        player.look("arena-defence-tickets");
        ASSERT_TRUE(player.press(rzresource::common::OK_STR));
        ASSERT_TRUE(player.press(top::DEFENSE_SUCCESS_POPUP_BUTTON));
        const auto getTickets = [] { return HeldTickets::arenaTickets().count(); };
        // The notes above give 12, so 15 are held only when both the 2 and the 1 have arrived. The
        // count may lag behind the popup, hence the wait.
        EXPECT_TRUE(player.waitFor([&] { return getTickets() == 12 + 2 + 1; }));
        // Each was settled by itself, and is told once.
        EXPECT_THAT(
            player.takeRequests(),
            testing::IsSupersetOf({"POST /zurovez_eraro_stages/update_changing_effect",
                                   "POST /zurovez_eraro/add_defense_battle_win_pirates_ticket"}));
        ASSERT_TRUE(player.leavesArena());
        ASSERT_TRUE(player.opensArena());
        ASSERT_TRUE(player.leavesArena());
        player.look("arena-left");
        // These are the requests since the last take, so they cover the whole second visit. A win
        // that was settled again would show up here.
        EXPECT_THAT(player.takeRequests(),
                    testing::Not(testing::Contains(testing::HasSubstr("add_defense"))));
    });
}
