/*
 * Sails the world map on the test phone and checks what can be reached from it: islands, the
 * compass, neighbouring seas, voyages, campaign creatures and the lessons for new players. Cleared
 * quests are saved as rows before a scene opens, and they decide which islands are open.
 * WorldMapCondition keeps the mode, the sea and the island beyond a single scene, so tests set it
 * beforehand to choose the start and read it afterwards to see where the ship has come. Gifts are
 * counted on the sample server, not just read from the screen.
 */
#include "scenes/world/WorldMapScene.h"

#include <gmock/gmock.h>

#include "data/trail/TrailRun.h"
#include "data/world/CampaignCatch.h"
#include "data/world/WarpList.h"
#include "data/world/WorldMapCondition.h"
#include "db/master/MstSnsCampaignPost.h"
#include "db/master/MstWarpMenu.h"
#include "db/models/master/home/MstSnsCampaignPostPositionModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserQuestModel.h"
#include "phone/Screen.h"
#include "sample/server/Player.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/home/MyPageScene.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/questresult/FinishText.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"
#include "ui/scene/ScreenEntries.h"

namespace {

// A player who has cleared the islands up to some quest.
class WorldMapSceneTest : public FrameTest {
protected:
    WorldMapSceneTest() { addSampleRows(); }

    // Each key is an area and a quest in it. A quest counts as cleared by its clear_counter, and
    // no level is stored with it.
    static void clearQuests(std::initializer_list<QuestKey> quests) {
        for (const QuestKey& quest : quests) {
            UserQuestModel::save(quest, Json("{'counter':1,'clear_counter':1}"));
        }
    }
    // This is the island's index within its sea, counted from 0, and not its area id.
    static int islandStored() { return WorldMapCondition::getAreaIndex(WorldMap::STORY); }
    // One over the first island, another on its own map.
    void addCreatures() {
        // The post runs from second 1 to a time thousands of years ahead, so it is open whatever
        // the clock says.
        addRows<masterdb9::MstSnsCampaignPost>(
            "uniqueId, iconImageFileName, startAt, endAt",
            "(9, 'worldmap_discovery_velmosk_02_anim.ssd', 1, 253402214400)");
        // Both places belong to post 9. Place 7 lies at (80, 250) on the sea and place 8 at (80,
        // 350) on the map of area 1; the tests tap by these numbers.
        addRows<MstSnsCampaignPostPositionModel>(
            "uniqueId, snsCampaignPostId, targetCategory, worldMapTypeId, areaId, coordX, coordY, "
            "sampleRate",
            "(7, 9, 0, 1, 1, 80, 250, 100), (8, 9, 1, 0, 1, 80, 350, 100)");
        // The remaining catches are kept by the server and in the user's own row, so both get the
        // same 3.
        server.player()->figures["sns_campaign_daily_remain_post_count"] = 3;
        saveUser({{"sns_campaign_daily_remain_post_count", 3}});
    }
    // Down with the finger, and the ship sails on.
    void fling(float from, float to) {
        // A fling from 250 to 150 passes 225, 200, 175 and 150 with a frame after each, so the
        // scene sees a steady movement. The finger leaves without a pause, and the ship keeps its
        // speed.
        phone.touchBegan(0, 160, from);
        phone.frame();
        for (int i = 1; i <= 4; ++i) {
            phone.touchMoved(0, 160, from + (to - from) * static_cast<float>(i) / 4);
            phone.frame();
        }
        phone.touchEnded(0, 160, to);
    }

    WorldMapScene* scene = nullptr;
};

TEST_F(WorldMapSceneTest, SailsToTheNextIslandAndIntoItsArea) {
    // With these five quests of the first area cleared, the second island can be reached.
    clearQuests({{1, 101}, {1, 102}, {1, 103}, {1, 104}, {1, 105}});
    scene = open(new WorldMapScene);
    look("sea");
    fling(250, 150);
    phone.run(0.4);
    look("sea-sailing");
    // The ship glides on after the fling, so the stored index is waited for and not read at once.
    EXPECT_TRUE(phone.runUntil([] { return islandStored() == 1; }, 10));
    phone.run(2);
    look("sea-second");
    tap(160, 200);
    lookTidy("sea-panel");
    EXPECT_TRUE(comesToShow("このエリアへ出発しますか？"));
    tapText(phone, "ＯＫ");
    EXPECT_TRUE(comesToShow("岩場のかもめ"));
    look("sea-left");
}

TEST_F(WorldMapSceneTest, TheCompassLeadsToOpenIslandsOnly) {
    clearQuests({{1, 101}, {1, 102}, {1, 103}, {1, 104}, {1, 105}});
    scene = open(new WorldMapScene);
    // The second of two quick taps doesn't close it again.
    tap(160, 117, 0.1);
    tap(160, 117);
    look("sea-compass");
    EXPECT_TRUE(comesToShow("0/2"));
    tap(255, 350);  // not reached yet
    EXPECT_FALSE(isShown("このエリアへ出発しますか？"));
    // The same row holds an island that is open, so the panel missing before was due to the island
    // and not to a tap gone astray.
    tap(160, 350);
    look("sea-compass-panel");
    ASSERT_TRUE(isShown("このエリアへ出発しますか？"));
    tap("閉じる");
    // The button closed the panel; going back closes the compass under it. Only then is the scene
    // free again.
    goBack();
    EXPECT_FALSE(scene->isBusy());
}

// An island may stand under several titles.
TEST_F(WorldMapSceneTest, TheCompassKnowsEachCellOfAnIsland) {
    // Puts area 1 under one more title, so that the list holds two cells for it.
    addRows<masterdb9::MstWarpMenu>("categoryId, seqNo, areaId", "(2, 9, 1)");
    clearQuests({{1, 101}, {1, 102}});
    int cells = 0;
    for (const WarpTitle& title : loadWarpList(WorldMap::STORY, Clock::wallSeconds())) {
        for (const WarpCell& cell : title.cells) {
            if (cell.areaId == 1) {
                ++cells;
                EXPECT_TRUE(cell.isOpen);
                // Both cells have to show the two quests cleared above, not only the first one
                // found.
                EXPECT_EQ(cell.cleared, 2);
                EXPECT_EQ(cell.mark, WarpMark::Count);
            }
        }
    }
    // Without this count the test would also pass if the loop met no cell of area 1 at all.
    EXPECT_EQ(cells, 2);
}

TEST_F(WorldMapSceneTest, TheCreatureGivesItsGiftOnce) {
    addCreatures();
    // Remembered before the catch, so that the test measures what was gained whatever the player
    // started with.
    const int64_t jewels = server.userValue("dpoint");
    scene = open(new WorldMapScene);
    look("sea-creature");
    // The creature stands at (80, 250), and this is 40 to the right of it and 50 above. A touch
    // beside its own point still has to catch it.
    tap(120, 300, 3);  // its arm
    look("sea-caught");
    phone.tap(208, 115);
    // The second tap follows at once and must not fetch the gift again: two jewels are expected,
    // not four.
    phone.tap(208, 115);
    EXPECT_TRUE(comesToShow("「vazi×2」", 1));
    look("sea-gift");
    EXPECT_EQ(server.userValue("dpoint"), jewels + 2);
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([this] { return !scene->isBusy(); }, 10));
    // Taps the place where the creature stood. Nothing more may come of it.
    tap(80, 250);
    EXPECT_EQ(server.userValue("dpoint"), jewels + 2);
}

TEST_F(WorldMapSceneTest, OffersTheGiftOfACreatureThatWasCaughtBefore) {
    addCreatures();
    // Reports the catch without any scene and leaves the gift untaken, as if the player had gone
    // away in between.
    EXPECT_EQ(
        runToEnd([this](const AsyncCallback& done) { CampaignCatch::report(agent, 7, done); }),
        ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(CampaignCatch::getOpenPlace(), 7);
    scene = show(new WorldMapScene);
    // No tap on a creature comes before this; the open place alone makes the scene offer the gift.
    ASSERT_TRUE(comesToShow("アイテムがもらえるチャンスだ！", 3));
    look("sea-caught-before");
    phone.tap(208, 115);
    EXPECT_TRUE(comesToShow("「vazi×2」", 1));
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([this] { return !scene->isBusy(); }, 10));
    // Taking the gift closes the place, or it would be offered again at the next visit.
    EXPECT_EQ(CampaignCatch::getOpenPlace(), std::nullopt);
}

// The place of an earlier catch doesn't tell whether the second one's gift has come.
TEST_F(WorldMapSceneTest, AGiftOfTheSecondCatchInOnePlaceWaitsToo) {
    addCreatures();
    for (int catches = 1; catches <= 2; ++catches) {
        SCOPED_TRACE(catches);
        runToEnd([this](const AsyncCallback& done) { CampaignCatch::report(agent, 7, done); });
        // In the second round place 7 has been settled once already. It must count as open again,
        // so remembering only the number of the last settled place would not do.
        EXPECT_EQ(CampaignCatch::getOpenPlace(), 7);
        runToEnd([this](const AsyncCallback& done) {
            CampaignCatch::take(agent, 7, withoutAnswer(done));
        });
        EXPECT_EQ(CampaignCatch::getOpenPlace(), std::nullopt);
    }
}

TEST_F(WorldMapSceneTest, OneEntryMayGiveSeveralThings) {
    // One entry of the rewards carries two things under two keys, jewels and a campaign reward.
    // Both have to come out as gifts of their own.
    server.answer("/sns_campaign_posts/finish",
                  {200, R"({"rewards":[{"dpoint/present":{"quantity":3},"sns_campaign_reward":)"
                        R"({"content_type":"gift_item_money","quantity":500}}]})"});
    std::vector<CampaignCatch::Gift> gifts;
    runToEnd([&](const AsyncCallback& done) {
        CampaignCatch::take(agent, 7,
                            [&gifts, done](RZHttpAgent& same, ASYNC_RESULT result,
                                           const std::vector<CampaignCatch::Gift>& all) {
                                // The list comes as a reference, so it is copied for the checks
                                // after the call. Passing the result on to done is what lets
                                // runToEnd finish.
                                gifts = all;
                                done(same, result);
                            });
    });
    ASSERT_EQ(gifts.size(), 2u);
    // The campaign reward stands first although the reply names the jewels before it.
    EXPECT_EQ(gifts.front().quantity, 500);
    EXPECT_EQ(gifts.back().quantity, 3);
}

TEST_F(WorldMapSceneTest, AVoyageShowsItsQuestsAndWhatTheyGive) {
    // Set before the scene is made, which then opens on the voyage's sea.
    WorldMapCondition::setMode(WorldMap::VOYAGE);
    // Level 3 of quest 171 is cleared, so there are points and rewards to show.
    UserQuestModel::save({2001, 171}, Json("{'counter':1,'clear_counter':1,"
                                           "'cleared_voyage_quest_mission_level':3}"));
    scene = show(new WorldMapScene);
    phone.run(4);
    tap("ＯＫ");
    look("sea-voyage");
    tap(282, 80);
    look("sea-voyage-points");
    EXPECT_TRUE(isShown("累計報酬"));
    tap(160, 250);
    look("sea-voyage-point-details");
    EXPECT_TRUE(isShown("報酬詳細"));
    // The details lie over the list of points, so it takes two steps back to reach the sea.
    for (int popups = 0; popups < 2; ++popups) {
        goBack();
    }
    tap(160, 117);
    look("sea-voyage-compass");
    tap(20, 60);
    tap(160, 200);
    lookTidy("sea-voyage-quests");
    tap(238, 366);
    lookTidy("sea-voyage-missions");
    EXPECT_TRUE(comesToShow("挑戦する"));
    tap(160, 372);
    look("sea-voyage-mission-rewards");
    // The window stays while he chooses, and the chosen level is the one that begins.
    tap(75, 372, 0.1);
    tap(110, 265, 0.1);  // the words aren't its button
    tap(270, 265, 0.1);
    look("sea-voyage-fewer-missions");
    ASSERT_TRUE(tapText(phone, "挑戦する"));
    ASSERT_TRUE(phone.runUntil([] { return RZScene<CrewEditor>::current(); }, 10));
    // Level 3 has been cleared, yet the visit must carry level 1, the one chosen in the window.
    EXPECT_EQ(RZScene<CrewEditor>::current()->getVisit().quest->voyageQuestMissionLevel, 1);
}

TEST_F(WorldMapSceneTest, AButtonLeadsToTheVoyagesAndBack) {
    // The button to the voyages belongs to content that is locked until this category is opened.
    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_VOYAGE);
    scene = open(new WorldMapScene);
    look("sea-mode");
    // The same button is used both ways: the first tap leads from the story to the voyage, the
    // second one back.
    for (const WorldMap::WorldMapMode mode : {WorldMap::VOYAGE, WorldMap::STORY}) {
        phone.tap(265, 385);
        EXPECT_TRUE(phone.runUntil([&] { return WorldMapCondition::getMode() == mode; }, 10));
        phone.run(4);
        if (mode == WorldMap::VOYAGE) {
            tap("ＯＫ");  // to what is told of them
        }
        look(mode == WorldMap::VOYAGE ? "sea-mode-voyage" : "sea-mode-story");
    }
}

// He may come from the home while the voyage's sea is the last that he has seen.
TEST_F(WorldMapSceneTest, AStorysIslandLeadsBackToTheStorysSea) {
    clearQuests({{1, 101}});
    WorldMapCondition::setMode(WorldMap::VOYAGE);
    show(new AreaMapScene({.areaId = 1}));
    phone.run(4);
    phone.backKey();
    // The back key starts a change of scene that takes some frames, so the new scene is waited
    // for.
    ASSERT_TRUE(phone.runUntil([] { return RZScene<WorldMapScene>::current(); }, 10));
    EXPECT_EQ(WorldMapCondition::getMode(), WorldMap::STORY);
}

TEST_F(WorldMapSceneTest, AnIslandsOwnMapHasCreaturesToo) {
    addCreatures();
    const int64_t jewels = server.userValue("dpoint");
    show(new AreaMapScene({.areaId = 1}));
    phone.run(4);
    look("island-creature");
    // This is the point of place 8, which belongs to the island's own map and not to the sea.
    tap(80, 350, 3);
    phone.tap(208, 115);
    EXPECT_TRUE(comesToShow("「vazi×2」"));
    // The catch here pays the same two jewels as one at sea.
    EXPECT_EQ(server.userValue("dpoint"), jewels + 2);
}

TEST_F(WorldMapSceneTest, LeadsANewPlayerToHisFirstIsland) {
    // The lesson follows the stored progress, so this has to be set before the scene is made.
    TutorialProgress::set(TutorialProgress::kWorldMap);
    scene = show(new WorldMapScene);
    phone.run(4);
    look("sea-lesson");
    tap(160, 117, 1.5);
    look("sea-lesson-island");
    tap(62, 344, 1.5);
    look("sea-lesson-area");
    tap(160, 240);
    tap("閉じる");
    // Closing the panel must not get the player out of the lesson; OK is still there to be tapped.
    EXPECT_TRUE(tapText(phone, "ＯＫ")) << "there is no way back yet";
    EXPECT_TRUE(comesToShow("見張り台の訓練"));
    // Entering the island has moved the progress on, so the lesson of the world map doesn't begin
    // again.
    EXPECT_GT(TutorialProgress::get(), TutorialProgress::kWorldMap);
}

TEST_F(WorldMapSceneTest, ANewShipLeadsToTheDockyard) {
    TutorialModel lessons = TutorialModel::getRow();
    // Marks the lesson about ships as not yet seen. Together with the area cleared for the first
    // time below, it makes the scene lead to the dockyard.
    lessons.isShipTutorialEnd = false;
    lessons.update();
    QuestResultParameter::getInstance().setParameter(finishedQuest(5, 161));
    server.answer("/quests/finish", {.body = finishText(R"("area_initial_clear":true,)")});
    // The reply has to be loaded to its end before the ambush begins and a map is shown.
    runToEnd([this](const AsyncCallback& done) {
        QuestResultParameter::getInstance().loadParameter(agent, done);
    });
    QuestResultParameter::getInstance().beginAmbush();  // after which he comes here
    // He has to make room in his box first, and comes back.
    show(new WorldMapScene);
    // Settled only after the first map was shown. The second map must still tell of the ship, so
    // the first visit may not use the lesson up.
    QuestResultParameter::getInstance().settle();
    scene = show(new WorldMapScene);
    const auto lastWords = [] { return isShown("造船所には「一味」メニューの"); };
    // Goes through the talk with OK where there is one and with a tap on the screen elsewhere.
    // Thirty rounds are the limit, and the check below fails if the last words never came.
    for (int taps = 0; taps < 30 && !lastWords(); ++taps) {
        phone.run(1);
        if (!tapText(phone, "ＯＫ")) {
            phone.tap(160, 300);
        }
    }
    phone.run(1);
    look("sea-new-ship");
    EXPECT_TRUE(lastWords());
    tap(160, 300, 0.5);
    EXPECT_TRUE(lastWords()) << "only the button leads on";
    // The button that the last words point to. It closes them, which the tap before it could not.
    tap(98, 24, 0.5);
    EXPECT_FALSE(lastWords());
}

TEST_F(WorldMapSceneTest, SailsOverTheEdgeIntoTheNextSea) {
    clearQuests({{1, 105}, {2, 131}, {2, 132}, {3, 141}});
    // Starts at index 2 of the first sea, from where the drag below leads over its edge.
    WorldMapCondition::setCondition(WorldMap::STORY, 1, 2);
    scene = open(new WorldMapScene);
    phone.touchBegan(0, 160, 250);
    phone.frame();
    phone.touchMoved(0, 160, 200);
    phone.frame();
    phone.touchEnded(0, 160, 150);
    // What opens on the way is still there when the player has read it.
    goBack(5);
    EXPECT_TRUE(isShown(rzresource::common::EXIT_GAME_STR));
    // While the question is open the ship hasn't crossed yet, so the stored sea is still the
    // first.
    EXPECT_EQ(WorldMapCondition::getMapId(WorldMap::STORY), 1);
    phone.backKey();
    // Once the question is closed the crossing goes on. Sea and island are checked together,
    // because the ship has to arrive at the first island of the new sea.
    EXPECT_TRUE(phone.runUntil(
        [] { return WorldMapCondition::getMapId(WorldMap::STORY) == 2 && islandStored() == 0; },
        30));
    phone.run(2);
    look("sea-next");
}

// No way leads there, neither before the first sea nor beyond the last.
TEST_F(WorldMapSceneTest, StaysAtTheNearestIslandOfASeaWithoutAWayIn) {
    clearQuests({{1, 105}, {2, 131}, {2, 132}, {3, 141}});
    // The stored indexes -1 and the largest int lie outside the islands on either side. Both must
    // end at island 0 after a second, one on the way forward and one on the way back.
    const struct {
        int sea, direction, stored, island;
    } cases[] = {{1, 1, -1, 0}, {2, -1, std::numeric_limits<int>::max(), 0}};
    for (const auto& row : cases) {
        WorldMapCondition::setCondition(WorldMap::STORY, row.sea, row.stored);
        scene = open(new WorldMapScene({.fromMap = 3, .direction = row.direction}));
        phone.run(1);
        EXPECT_EQ(islandStored(), row.island);
    }
}

// Or signs of a trail's event would stand on characters everywhere.
TEST_F(WorldMapSceneTest, TheTrailIsForgottenOnMapsAndAtHome) {
    // Functions and not finished scenes, because the trail has to be set under way anew before
    // each scene is made.
    RZSceneBase* (*const kScreens[])() = {
        []() -> RZSceneBase* { return new WorldMapScene; },
        []() -> RZSceneBase* { return new AreaMapScene({.areaId = 1}); },
        []() -> RZSceneBase* { return new MyPageScene(ScreenEntries::CREATE_FROM_SCREEN); }};
    for (const auto create : kScreens) {
        TrailRun::getInstance().setUnderWay();
        show(create());
        EXPECT_FALSE(TrailRun::getInstance().isUnderWay());
    }
}

}  // namespace
