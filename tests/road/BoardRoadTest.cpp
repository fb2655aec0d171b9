/*
 * Plays the board game event on a simulated phone: a branch after a kill, expeditions, and the
 * last battle with its report. BoardPlayer leads from home to the areas, onto the board and
 * through a voyage, while the tests shape what happens by writing notes into the sample server's
 * player. Notes on the map and the wheel are written before setsSail(). Tests with two processes
 * share one device folder, so that the second start finds what the first has left.
 */
#include <gmock/gmock.h>

#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/character/CharacterDataFactory.h"
#include "data/deck/DeckManager.h"
#include "db/models/Rows.h"
#include "db/models/user/MapGameSettings.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/core/Clock.h"
#include "phone/Screen.h"
#include "sample/server/Dates.h"
#include "sample/server/Player.h"
#include "scenes/boardgame/BoardAreasScene.h"
#include "scenes/boardgame/BoardScene.h"
#include "scenes/character/CharacterDetailScene.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/questresult/ProficiencyResultScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/road/Player.h"
#include "text/common.h"
#include "text/helper_result.h"
#include "text/mapgame_areaselect.h"
#include "text/mapgame_map_scene.h"
#include "ui/scene/WaysOut.h"

namespace {

using namespace rzresource;

// Somebody who was in the event before.
struct BoardPlayer : Player {
    static constexpr int kEvent = 903;
    static constexpr int kLeague = 8;

    explicit BoardPlayer(const std::string& device) : Player(device, 640, 960, "veteran") {}

    bool opensAreas() {
        if (!comesHome()) {
            return false;
        }
        // The phone and the server must agree on the league, so both get kLeague before the way
        // out to the board game is taken.
        MapGameSettings::setCurrentEvent(kEvent, kLeague);
        server.player()->notes["board event"]["league"] = kLeague;
        WaysOut::leave(*RZNormalScene::thisInstance, WayOut::BoardGame);
        return waitFor([] { return RZScene<BoardAreasScene>::current() && isScreenFree(); });
    }
    // Expects the free areas screen that opensAreas() waits for, and ends when the wheel can be
    // spun, which is what spins() needs.
    bool setsSail() {
        phone.run(1);
        look("board-areas");
        phone.tap(160, 105);
        return press(mapgame_areaselect::ENTER_BTN_IN) && press(common::YES_STR) &&
               waitFor([] { return isAt(BoardStep::Kind::WheelFree); });
    }
    void spins() {
        phone.run(0.6);
        phone.tap(279, 41);
    }
    // From the wheel to the end of the voyage: one step of whatever leads on.
    void goesOn(int step) {
        const auto tap = [this](const engine::Point& place) { phone.tap(place.x, place.y); };
        auto* const quest = Quest::QuestScene::current();
        if (quest && !quest->run().logic->isCleared()) {
            // The battle plays itself from here. Once it is cleared this branch no longer applies,
            // and the steps below tap through the results.
            quest->run().autoTap->setAutoPlay(true);
        } else if (RZScene<CrewEditor>::current()) {
            // Its own button lies lower than that of what it explains, and the way to the board's
            // crews higher.
            tap(isScreenFree()  ? engine::Point{160, 23}
                : step % 2 == 0 ? engine::Point{160, 113}
                                : engine::Point{282, 408});
        } else if (step % 2 == 0 ||
                   !(tapText(phone, common::YES_STR) || tapText(phone, common::CLOSE) ||
                     tapText(phone, helper_result::EXIT_BUTTON) || tapText(phone, common::OK_STR) ||
                     tapText(phone, mapgame_map_scene::CONTINUOUS_BATTLE_POPUP_YES_BUTTON))) {
            // Even steps tap places and odd ones look for a text first. Step 0 taps (200, 350),
            // step 1 tries the texts in order and stops at the first it finds, step 2 taps (156,
            // 217), and step 4 is at (200, 350) again. An odd step that finds no text taps (156,
            // 217).
            tap(step % 4 == 0 ? engine::Point{200, 350} : engine::Point{156, 217});
        }
        phone.run(0.7);
    }
    // False while no board is current, so it can be polled through changes of scene.
    static bool isAt(BoardStep::Kind kind) {
        const auto* const board = RZScene<BoardScene>::current();
        return board && board->getGame().step().kind == kind;
    }
};

TEST(BoardRoad, AsksForTheWayAgainAfterTheGameWasKilled) {
    const DeviceFolder device;
    inKilledProcess<BoardPlayer>(device.path(), [&](BoardPlayer& player) {
        ASSERT_TRUE(player.opensAreas());
        // Set ahead of the voyage, so that the spin below ends at a branch.
        player.server.player()->notes["board wheel"] = {3};
        ASSERT_TRUE(player.setsSail());
        player.spins();
        ASSERT_TRUE(player.waitFor([] { return BoardPlayer::isAt(BoardStep::Kind::Branch); }));
        player.phone.run(1);
        player.look("board-branch");
    });
    // A new process on the same folder: all it knows of the voyage is what the killed one had
    // stored and what the server tells.
    inOwnProcess([&] {
        BoardPlayer player(device.path());
        ASSERT_TRUE(player.goesOnUntil([] { return isShown(common::INTERRUPTION_MES); }));
        player.phone.run(1);
        player.look("board-offered-again");
        ASSERT_TRUE(player.press(common::YES_STR));
        ASSERT_TRUE(player.waitFor([] { return BoardPlayer::isAt(BoardStep::Kind::Branch); }));
        player.phone.run(1.5);
        player.look("board-branch-again");
        // Takes one of the ways; that the board no longer waits at the branch shows that the
        // choice was accepted.
        player.phone.tap(219, 240);
        EXPECT_TRUE(player.waitFor([] { return !BoardPlayer::isAt(BoardStep::Kind::Branch); }));
    });
}

// The reply that told of them got lost.
TEST(BoardRoad, ShipsThatOnlyTheServerKnowsAreFoundAfterARefusal) {
    const DeviceFolder device;
    inOwnProcess([&] {
        BoardPlayer player(device.path());
        ASSERT_TRUE(player.opensAreas());
        const int64_t now = Clock::wallSeconds();
        // Put in after the areas have opened, so the phone still believes that no ships are out.
        // The end lies 10,000 seconds ahead, which keeps the expedition running through the rest
        // of the test.
        player.server.player()->notes["board event"]["expedition"] = {
            {"id", 501},
            {"had_stamina", 100},
            {"started_at", sample::dateText(now)},
            {"begin", now},
            {"end", now + 10'000}};
        player.phone.run(1);
        player.phone.tap(38, 300);
        ASSERT_TRUE(player.press(mapgame_areaselect::AUTO_VOYAGE_ENTER_BTN_IN));
        ASSERT_TRUE(player.press(common::YES_STR));
        // Answers the message about the refusal. Only then is the phone expected to know of the
        // ships.
        ASSERT_TRUE(player.press(common::OK_STR));
        EXPECT_TRUE(player.waitFor([] { return BoardExpedition::getInstance().isUnderWay(); }));
    });
}

TEST(BoardRoad, AnExpeditionBringsPointsAndACompanion) {
    constexpr int kCompanion = 5;
    const DeviceFolder device;
    inOwnProcess([&] {
        BoardPlayer player(device.path());
        ASSERT_TRUE(player.opensAreas());
        player.phone.run(1);
        player.phone.tap(38, 300);
        ASSERT_TRUE(player.press(mapgame_areaselect::AUTO_VOYAGE_ENTER_BTN_IN));
        ASSERT_TRUE(player.press(common::YES_STR));
        ASSERT_TRUE(player.waitFor([] { return BoardExpedition::getInstance().isUnderWay(); }));
        // For the server a night passes.
        constexpr int64_t kNight = 17 * 3600;
        {
            // Both times move back by 17 * 3600 = 61,200 seconds, so the expedition keeps its
            // length but began earlier. The block ends the life of owner before the phone runs on.
            const auto owner = player.server.player();
            nlohmann::json& ships = owner->notes["board event"]["expedition"];
            ships["begin"] = ships["begin"].get<int64_t>() - kNight;
            ships["end"] = ships["end"].get<int64_t>() - kNight;
        }
        player.phone.run(1);
        player.phone.tap(160, 240);
        ASSERT_TRUE(
            player.waitFor([] { return RZScene<BoardAreasScene>::current() && isScreenFree(); }));
        player.phone.run(1);
        player.look("board-ships-away");
    });
    inOwnProcess([&] {
        BoardPlayer player(device.path());
        ASSERT_TRUE(player.opensAreas());
        player.phone.run(1);
        player.look("board-ships-back");
        // Read before the result is fetched, since the player may hold some of this companion
        // already; the check at the end is for exactly one more.
        const int64_t before = UserCharacterModel::getSameHoldCharacterCount(kCompanion);
        player.phone.tap(38, 300);
        ASSERT_TRUE(player.waitFor([] { return BoardExpedition::getInstance().hasResult(); }));
        player.phone.run(3);
        player.look("board-expedition-points");
        player.phone.tap(160, 240);
        ASSERT_TRUE(player.comesToShow(common::OK_STR, 1));
        player.look("board-expedition-companion");
        ASSERT_TRUE(tapText(player.phone, common::OK_STR));
        // He is looked at, as all who are new.
        ASSERT_TRUE(player.waitFor([] { return RZScene<CharacterDetailScene>::current(); }));
        player.phone.run(3);
        player.look("board-companion-seen");
        // The points may arrive after the companion has been shown, so the game is led on until
        // they are there.
        EXPECT_TRUE(player.goesOnUntil([] {
            return MapGameEventDataManager::getInstance().getCurrentTreasurePoint() == 900;
        }));
        EXPECT_EQ(UserCharacterModel::getSameHoldCharacterCount(kCompanion), before + 1);
    });
}

// A spot, and the last boss.
constexpr const char* kShortWay = R"({"start_node_id": 1, "boss_node_id": 2, "nodes": [
    {"id": 1, "resource_type": 12, "x": 100, "y": 100},
    {"id": 2, "resource_type": 6, "quest_id": 8003, "x": 300, "y": 300}],
    "edges": [{"from_node_id": 1, "to_node_id": 2}]})";

TEST(BoardRoad, TheLastBattleTeachesTheCrew) {
    const DeviceFolder device;
    inOwnProcess([&] {
        BoardPlayer player(device.path());
        ASSERT_TRUE(player.opensAreas());
        // Somebody who can still learn.
        constexpr int kPupil = 51;
        const auto pupil =
            findRows<UserCharacterModel>(UserCharacterModel::CharacterId == kPupil).first();
        ASSERT_TRUE(pupil);
        // He joins both the normal crew and the board's, at position 1. The changed crew is set
        // under the number that is active already, so it stays the one in use.
        for (const DECK_TYPE type : {DECK_TYPE_NORMAL, DECK_TYPE_MAP_GAME}) {
            DeckManager& crews = DeckManager::getInstance(type);
            Deck crew = crews.getActiveDeck();
            // Wants the server's id of the row that is held, not the character id 51 by which the
            // row was found.
            crew.setCharacterData(1, CharacterDataFactory::createHoldCharacter(pupil->serverId));
            crews.setDeck(crews.getActiveDeckNo(), crew);
        }
        // The short way has one edge, from node 1 to the boss at node 2, so a single spin with the
        // wheel at 1 leads to the battle.
        player.server.player()->notes["board map"] = nlohmann::json::parse(kShortWay);
        player.server.player()->notes["board wheel"] = {1};
        ASSERT_TRUE(player.setsSail());
        player.spins();
        const auto isLearning = [] { return RZScene<ProficiencyResultScene>::current(); };
        // At most 300 steps of 0.7 seconds, or 210 seconds on the phone, so a voyage that gets
        // stuck fails at the assertion below instead of running on.
        for (int i = 0; i < 300 && !isLearning(); ++i) {
            player.goesOn(i);
        }
        ASSERT_TRUE(isLearning());
        player.phone.run(1);
        player.look("board-proficiency-begins");
        player.phone.run(4);
        player.look("board-proficiency");
        for (int i = 0; i < 100 && !RZScene<BoardAreasScene>::current(); ++i) {
            player.goesOn(i);
        }
        player.phone.run(4);
        player.look("board-cleared");
        EXPECT_TRUE(RZScene<BoardAreasScene>::current());
    });
}

// The server hasn't heard of the victory, or nobody hears its answer.
TEST(BoardRoad, TheLastBattleCountsOnceHoweverItsReportIsAnswered) {
    using Answer = GameServer::Answer;
    // Each disturbs one report only (times = 1), so when the game reports again it gets the
    // regular answer.
    const Answer answers[] = {
        {.body = R"({"user":{"current_mon)", .times = 1},
        {.connection = Answer::Connection::BreaksHalfway, .times = 1},
    };
    // Every answer gets a folder and a process of its own, so the second run starts without the
    // first one's victory.
    for (const Answer& answer : answers) {
        SCOPED_TRACE(answer.body ? "half a JSON" : "cut line");
        const DeviceFolder device;
        inOwnProcess([&] {
            BoardPlayer player(device.path());
            ASSERT_TRUE(player.opensAreas());
            player.server.player()->notes["board map"] = nlohmann::json::parse(kShortWay);
            player.server.player()->notes["board wheel"] = {1};
            ASSERT_TRUE(player.setsSail());
            player.server.answer("/quests/finish", answer);
            // Taken from the server before the battle, so that the reward can be checked as a
            // difference.
            const double money = player.server.userValue("current_money");
            player.spins();
            const auto points = [&player] {
                // Missing points read as 0, which the loop below takes as not yet counted.
                return player.server.player()->notes["board event"].value("points", 0);
            };
            // Waits for both sides: the server must have counted the victory and the phone must be
            // back at the areas. Either may come first.
            for (int i = 0; i < 400 && (points() == 0 || !RZScene<BoardAreasScene>::current());
                 ++i) {
                player.goesOn(i);
            }
            EXPECT_TRUE(RZScene<BoardAreasScene>::current());
            // Exact values, because a report counted twice would give 2000 points and 800 in
            // money.
            EXPECT_EQ(points(), 1000);
            EXPECT_EQ(player.server.userValue("current_money"), money + 400);
        });
    }
}

}  // namespace
