/*
 * Opens the scene of a board event's areas with made server replies and checks what a player sees
 * after a voyage, when a new event has begun and when an event is over. The fixture adds the
 * sample rows and makes kEvent the current event. The record of the voyage is shared by the whole
 * program, so the destructor empties it for the next test.
 */
#include "scenes/boardgame/BoardAreasScene.h"

#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "db/models/user/MapGameSettings.h"
#include "framework/core/TextFormat.h"
#include "phone/Screen.h"
#include "scenes/boardgame/BoardOpeningScene.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/mapgame_areaselect.h"

namespace {

using Entrance = BoardAreasScene::Entrance;

struct BoardAreasSceneTest : FrameTest {
    static constexpr int kEvent = 903;
    static constexpr int kLeague = 8;
    static constexpr int kArea = 31;

    BoardAreasSceneTest() {
        addSampleRows();
        MapGameSettings::setCurrentEvent(kEvent, kLeague);
    }
    ~BoardAreasSceneTest() override { BoardRecord::getInstance().play() = {}; }

    // state is a piece of JSON put between the league and the closing brace, so it needs complete
    // members and no comma at its end. The event and the reply are set before the scene is shown,
    // because the scene may ask for them at once.
    void open(Entrance entrance, const std::string& state, int event = kEvent) {
        MapGameEventDataManager::getInstance().displayableEvents.setIds({event});
        server.answer("/map_game_events/" + std::to_string(event),
                      {.body = R"({"current_map_game_league_id": 8, )" + state + "}"});
        show(new BoardAreasScene(entrance));
        EXPECT_TRUE(phone.runUntil(
            [] {
                // The scene counts as open only when it is the current one, has its menu and
                // nothing blocks the screen; until then pictures and texts could be missing.
                const auto* const screen = RZScene<BoardAreasScene>::current();
                return screen && screen->getCommonMenu() && isScreenFree();
            },
            20));
    }
};

// Laps and bonus voyages turn from what they were when the ship set out.
TEST_F(BoardAreasSceneTest, whatAVoyageHasChangedIsSeen) {
    // The ship set out at lap 1 with 3 bonus voyages, and the reply below has lap 2 and 2 voyages
    // left. The plate thus has two changes to show, from 1 to 2 and from 3 to 2.
    BoardRecord::getInstance().play() = {.lapLevel = 1, .mapGameId = kArea, .bonusCount = 3};
    open(Entrance::AfterClear, R"("current_treasure_point": 500, "map_game_lap_levels": {"31": 2},
        "next_map_game_bonus_map_infos": {"31": {"remain_count": 2, "is_super": false}})");
    phone.run(0.4);
    look("board-plate-before");
    phone.run(3);
    look("board-plate-after");
    // The count falls back to -1 once it has been shown, so a later visit has nothing to compare
    // and the change isn't played again.
    EXPECT_EQ(BoardRecord::getInstance().play().bonusCount, -1) << "once";
}

// Who was still on a voyage of the last one has seen nothing of it.
TEST_F(BoardAreasSceneTest, aNewEventOpensForWhoeverComesFromTheLast) {
    for (const auto entrance : {Entrance::AfterGivingUp, Entrance::AfterClear}) {
        // The player's current event is 902 while 903 is on display, and this difference should
        // lead to the opening. It is set anew in each round, as the scene before may have changed
        // it. open() can't be used here, for it waits for the areas.
        MapGameSettings::setCurrentEvent(kEvent - 1, kLeague);
        MapGameEventDataManager::getInstance().displayableEvents.setIds({kEvent});
        server.answer(
            "/map_game_events/" + std::to_string(kEvent),
            {.body = R"({"current_map_game_league_id": 8, "current_treasure_point": 0})"});
        show(new BoardAreasScene(entrance));
        EXPECT_TRUE(
            phone.runUntil([] { return RZScene<BoardOpeningScene>::current() != nullptr; }, 20));
    }
}

TEST_F(BoardAreasSceneTest, anEventThatIsOverTellsWhoWasBest) {
    constexpr int kPast = 904;
    const int64_t now = Clock::wallSeconds();
    // The times are taken from the clock: the event ended 99 seconds ago but is displayed for
    // another 9999, so it is over and can still be visited.
    addRows<MstMapGameEventModel>(
        "serverId, startAt, endAt, displayStartAt, displayEndAt, rewardCharacterId",
        formatText("(%d, %lld, %lld, %lld, %lld, 10)", kPast, now - 9999, now - 99, now - 9999,
                   now + 9999));
    open(Entrance::Plain, R"("current_treasure_point": 500, "current_map_game_league_rank_top_user":
        [{"rank": 1, "user": {"nickname": "ギンジ", "achievement": "海図の王"}},
         {"rank": 2, "user": {"nickname": "モモ", "achievement": "風を読む者"}}])",
         kPast);
    phone.run(2);
    look("board-over");
    EXPECT_TRUE(isShown("ギンジ"));
    EXPECT_TRUE(isShown(rzresource::mapgame_areaselect::TIME_UP));
}

}  // namespace
