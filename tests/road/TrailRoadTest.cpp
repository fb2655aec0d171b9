/*
 * Plays a trail from the home screen to its boss by taps, and checks that progress outlasts a
 * killed game, a fight cut off and a report that failed. Walker::goesOnUntil() repeats goOn(),
 * which looks at the current scene and makes one move fit for it, until a mark is reached. A test
 * chooses the route by the grids it passes; with none, the walk stops wherever a grid has to be
 * chosen. Where the game is killed, a second process opens the same folder.
 */
#include <gmock/gmock.h>

#include "app/boot/InitializeScene.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "data/trail/TrailTop.h"
#include "db/models/user/UserModel.h"
#include "framework/core/Clock.h"
#include "phone/Screen.h"
#include "scenes/arena/ArenaConfirmScene.h"
#include "scenes/arenafight/FightScene.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/trail/TrailMapScene.h"
#include "scenes/trail/TrailTopScene.h"
#include "scenes/world/WorldMapScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/road/Player.h"
#include "text/common.h"
#include "text/helper_result.h"
#include "text/initialize.h"
#include "text/trail_map.h"

namespace {

// Somebody who walks a trail by taps alone.
struct Walker : Player {
    explicit Walker(const std::string& device) : Player(device, 640, 960, "veteran") {}

    bool opensTrail() {
        if (!comesHome()) {
            return false;
        }
        phone.run(3);
        tap(160, 240);
        tap(35, 24, 2);
        phone.tap(232, 257);
        return waitFor([] { return RZScene<TrailTopScene>::current(); });
    }
    // Null outside the map and also on a map that has no walk yet, so it can serve as a mark by
    // itself.
    static const TrailWalk* walk() {
        const auto* const map = RZScene<TrailMapScene>::current();
        return map ? map->getWalk() : nullptr;
    }
    // One tap for whatever is before the player; a grid from "way", if it can be reached.
    void goOn(const std::vector<int>& way) {
        const auto* const map = RZScene<TrailMapScene>::current();
        auto* const quest = Quest::QuestScene::current();
        auto* const fight = RZScene<arenafight::FightScene>::current();
        // Only every second step looks for a button. The other goes to the scene below, so a text
        // that stays on the screen can't hold up the walk for good.
        const bool looksForButton = ++m_steps % 2 == 0;
        // The tap happens in the condition, and the first text found ends the search, so nothing
        // is left to do in the branch.
        if (looksForButton && (tapText(phone, "選択") ||  // a helper
                               tapText(phone, rzresource::helper_result::EXIT_BUTTON) ||
                               tapText(phone, rzresource::common::CLOSE) ||
                               tapText(phone, rzresource::common::OK_STR))) {
        } else if (fight) {
            // The scene can be there before its fight is.
            if (fight->fight()) {
                fight->skip();
            }
        } else if (quest) {
            quest->run().autoTap->setAutoPlay(true);
        } else if (!map) {
            // Buttons of the screens on the way there and back.
            constexpr engine::Point kTop[]{{160, 64}, {70, 136}};
            constexpr engine::Point kOthers[]{{160, 68},  {160, 44},  {160, 136},
                                              {160, 240}, {160, 350}, {160, 106}};
            // The places are tried in turn, as the screen before the player isn't known. m_taps
            // serves both lists, so a change of scene goes on somewhere within the other list.
            const engine::Point place =
                RZScene<TrailTopScene>::current() ? kTop[m_taps++ % 2] : kOthers[m_taps++ % 6];
            phone.tap(place.x, place.y);
        } else if (!map->getWalk()) {
        } else if (map->getWalk()->step().kind == TrailStep::Select) {
            // All the grids are tried each time, so their order doesn't matter. With an empty way
            // nothing is tapped, and the walk stays where it is.
            for (const int grid : way) {
                const engine::Point place = map->getPlaceOf(grid);
                tap(place, 0.3);
            }
        } else if (!tapText(phone, rzresource::trail_map::SELECT_BUTTON_STR)) {
            phone.tap(160, 100);
        }
        phone.run(0.7);
    }
    bool goesOnUntil(const std::vector<int>& way, const std::function<bool()>& mark,
                     int most = 300) {
        // The mark is asked before each step, so nothing is tapped once it is reached. Every step
        // runs the phone for at least 0.7, and every fourth is followed by a picture: 300 steps
        // make 75 pictures, numbered 10 to 84 for a new walker.
        for (int i = 0; i < most && !mark(); ++i) {
            goOn(way);
            if (i % 4 == 0) {
                look("trail-road-" + std::to_string(m_pictures++));
            }
        }
        return mark();
    }

private:
    size_t m_steps = 0;
    size_t m_taps = 0;
    int m_pictures = 10;
};

constexpr int kArena = 7;
// A statue, a quest, a fight of the arena, a meal, a treasure, and the boss.
const std::vector<int> kWay{2, 4, kArena, 9, 12, 14};

bool isWaitingOn(int grid) {
    const TrailWalk* const walk = Walker::walk();
    // Standing on a grid while the next is to be chosen means that this grid is done with.
    return walk && walk->step().kind == TrailStep::Select && walk->step().grid == grid;
}

TEST(TrailRoad, LeadsFromHomeToTheBeatenBossThoughTheGameIsKilled) {
    const DeviceFolder device;
    inKilledProcess<Walker>(device.path(), [&](Walker& player) {
        ASSERT_TRUE(player.opensTrail());
        ASSERT_TRUE(player.goesOnUntil(kWay, [] { return isWaitingOn(kArena); }));
        player.look("trail-before-it-is-killed");
    });
    inOwnProcess([&] {
        Walker player(device.path());
        ASSERT_TRUE(player.opensTrail());
        // No way is given, so the player can't move on before his place is compared with the one
        // where the game was killed.
        ASSERT_TRUE(player.goesOnUntil({}, Walker::walk));
        EXPECT_EQ(kArena, Walker::walk()->step().grid);
        player.phone.run(2);
        player.look("trail-after-it-was-killed");
        // Read after the restart and before the rest of the way, so that only what is earned from
        // here on counts.
        const int64_t money = UserModel::getSelf().currentMoney;
        ASSERT_TRUE(player.goesOnUntil(kWay, [] { return RZScene<TrailTopScene>::current(); }));
        player.phone.run(3);
        player.look("trail-beaten");
        EXPECT_EQ(1, TrailTop::getInstance().defeatLevel);
        EXPECT_FALSE(TrailTop::getInstance().isOnTheWay);
        EXPECT_GT(UserModel::getSelf().currentMoney, money);
        // Exactly one report: the matcher fails when it was never sent, and also when it was sent
        // twice.
        EXPECT_THAT(player.takeRequests(),
                    testing::Contains("POST /user_trail_event_grids/7,1/finish").Times(1));
    });
}

TEST(TrailRoad, AFightThatEndedWithTheGameGoesOn) {
    // A meal, somebody to talk to, and the fight.
    const std::vector<int> wayToFight{3, 5, kArena};
    const auto isFighting = [] {
        const auto* const scene = RZScene<arenafight::FightScene>::current();
        return scene && scene->fight();
    };
    const DeviceFolder device;
    inKilledProcess<Walker>(device.path(), [&](Walker& player) {
        ASSERT_TRUE(player.opensTrail());
        ASSERT_TRUE(player.goesOnUntil(wayToFight, isFighting));
    });
    inOwnProcess([&] {
        Walker player(device.path());
        // Walker's function of the same name hides this one, so the base is named. It takes no
        // way, and the question about the fight is left for the test to answer.
        ASSERT_TRUE(player.PhoneOwner::goesOnUntil(
            [] { return isShown(rzresource::initialize::PIRATES_BATTLE_DATA_FOUND); }));
        player.look("trail-fight-found");
        ASSERT_TRUE(player.press(rzresource::common::YES_STR));
        ASSERT_TRUE(player.waitFor(isFighting));
        player.look("trail-fight-goes-on");
        // The fight is finished with no way to go on, so the walk has to stop on the grid of the
        // arena.
        ASSERT_TRUE(player.goesOnUntil({}, [] { return isWaitingOn(kArena); }));
        EXPECT_THAT(player.takeRequests(),
                    testing::Contains("POST /user_trail_event_grids/4,1/finish").Times(1));

        // With a new day the game begins anew.
        constexpr int64_t kDay = 24 * 60 * 60;
        // The clock is moved in microseconds: 86'400 seconds make 86'400'000'000, which needs 64
        // bits.
        Clock::advance(kDay * 1'000'000);
        EXPECT_TRUE(player.waitFor([] { return InitializeScene::current(); }));
    });
}

// The server hasn't heard his report, and he comes back to the trail before the next start.
TEST(TrailRoad, AWonFightCountsThoughItsReportWasGivenUp) {
    const DeviceFolder device;
    inOwnProcess([&] {
        Walker player(device.path());
        ASSERT_TRUE(player.opensTrail());
        // Only the first report fails. The game then offers to give it up, which the test does
        // below.
        player.server.answer("/trail_event_zurovez_eraro_battles/finish",
                             {.status = 500, .times = 1});
        ASSERT_TRUE(
            player.goesOnUntil({3, 5, kArena}, [] { return isShown(rzresource::common::ABORT); }));
        player.phone.run(0.5);
        ASSERT_TRUE(tapText(player.phone, rzresource::common::ABORT));
        ASSERT_TRUE(player.waitFor([] { return RZScene<WorldMapScene>::current(); }));
        player.phone.run(1);
        // The trail is opened from the world map in the same process, so no start of the game
        // comes in between that could settle the fight.
        RZScene<WorldMapScene>::current()->topScene(new TrailTopScene);
        const auto isLost = [] {
            return Walker::walk() && Walker::walk()->step().kind == TrailStep::Lost;
        };
        // Either outcome ends the waiting, so a lost fight is told by the check below and not by
        // running out of steps.
        ASSERT_TRUE(player.goesOnUntil({}, [&] { return isLost() || isWaitingOn(kArena); }));
        EXPECT_FALSE(isLost());
    });
}

}  // namespace
