/*
 * Plays the raid and box screens on a simulated phone against a test server. The fixture prepares
 * a player and the server's raid notes; a test then opens a scene, waits until it rests or shows a
 * text, taps or presses, and compares the requests sent, the notes and the remembered raid state.
 * Taking the server's paths also empties their list, so a later look sees only newer requests.
 * Several tests open the scene a second time, since what was told once must not be told again.
 */
#include <gmock/gmock.h>

#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/shop/ExchangeStore.h"
#include "db/models/user/ShownFlags.h"
#include "framework/core/Clock.h"
#include "sample/server/Player.h"
#include "scenes/raid/BoxGachaScene.h"
#include "scenes/raid/KeptRaidLoss.h"
#include "scenes/raid/RaidMemory.h"
#include "scenes/raid/RaidOpening.h"
#include "scenes/raid/RaidQuests.h"
#include "scenes/raid/RaidScene.h"
#include "tests/kit/LessonTaps.h"
#include "tests/kit/ShownPictures.h"
#include "tests/scenes/character/BoxTest.h"
#include "ui/layout/vinclabattle_gasha.h"
#include "ui/tutorial/LessonTargets.h"

namespace {

using testing::Contains;
using testing::Not;

constexpr int kEvent = 911;
// The id of a quest, not of a boss: it serves as eventQuestId, and the server's notes keep their
// bosses under it.
constexpr int kBoss = 91111;

struct RaidSceneTest : BoxTest {
    RaidSceneTest() : BoxTest(Kinds::OfTheTryOut) {
        addCharacters(3);
        synchronise();
        VinclaBattleEventDataManager::getInstance().displayableEvents.setIds({kEvent});
        ShownFlags::updateShowedVinclaBattleHelpFlag();
        ShownFlags::updateShowedVinclaGashaHelpFlag();
        // Later numbers build on these: 150 of the 400 tickets go in one large draw and leave 250,
        // and a skip raises the 3 coins to 4.
        server.player()->notes["raid"] = {{"coins", 3}, {"super_coins", 1}, {"tickets", 400}};
    }

    // The screen opens, and has told all that there is to tell.
    bool rests() {
        // Without a current normal scene there is nothing to wait for, which counts as resting.
        // That check has to come before isBusy. The result is false if the scene is still busy
        // when the time is up.
        return phone.runUntil(
            [] {
                return !RZScene<RZNormalScene>::current() ||
                       !RZScene<RZNormalScene>::current()->isBusy();
            },
            30);
    }
    // Until he is asked whether to begin a new one.
    void emptyBox() {
        show(new BoxGachaScene(kEvent));
        EXPECT_TRUE(rests());
        look("boxes");
        // Taps the button for the largest draw, 15 for 150 tickets. The server's count falling
        // from 400 to 250 proves that the draw arrived there.
        phone.tap(280, 135);
        ASSERT_TRUE(phone.runUntil(
            [this] { return server.player()->notes["raid"]["tickets"] == 250; }, 30));
        phone.run(4);
        look("boxes-drawn");
        // Whoever is new introduces himself first.
        for (int i = 0; i < 80 && !isShown("はい"); ++i) {
            // The back key would also say no.
            i % 2 == 0 ? phone.tap(160, 300) : phone.backKey();
            phone.run(0.5);
        }
    }
    static Quest::RaidQuest lostFight() {
        return {.isVinclaBattle = true,
                .questType = Quest::RaidQuest::Type::Boss,
                .bossLevel = 1,
                .bossHp = 50000,
                .bossMaxHp = 50000,
                .eventId = kEvent,
                .eventQuestId = kBoss,
                .bossDamageAtLose = 10000};
    }
};

TEST_F(RaidSceneTest, presentsItsBossesOnce) {
    for (const bool isFirst : {true, false}) {
        const auto* const screen = show(new RaidScene);
        bool isSeen = false;
        // The opening may be gone by the time the screen is idle, so it is looked for at each
        // check and the finding is kept. The first visit must show it, the second must not.
        EXPECT_TRUE(phone.runUntil(
            [&] {
                isSeen = isSeen || LessonTargets::findBelow<RaidOpening>(*screen);
                return !screen->isBusy();
            },
            60));
        EXPECT_EQ(isSeen, isFirst);
        look("raid");
    }
}

TEST_F(RaidSceneTest, whoHasLostCallsForHelp) {
    show(new RaidScene({.from = RaidVisit::From::Lost, .quest = lostFight()}));
    ASSERT_TRUE(comesToShow("はい"));
    look("raid-lost");
    EXPECT_TRUE(press("はい"));
    EXPECT_TRUE(rests());
    EXPECT_THAT(server.takePaths(),
                Contains("POST /user_vincla_battle_event_requests/send_requests"));
    // The call has to be remembered on the phone as well as sent to the server.
    EXPECT_GT(RaidMemory::getInstance().find(kEvent)->getEarliestCall(), 0);
    look("raid-called");
}

TEST_F(RaidSceneTest, tellsOfAnInterruptedFightOnce) {
    // Has to be kept before the scene opens, as this scene is given no visit that tells of a loss.
    keepRaidLoss(lostFight());
    show(new RaidScene);
    EXPECT_TRUE(press("いいえ"));
    EXPECT_TRUE(rests());
    // A question would keep it from resting.
    show(new RaidScene);
    EXPECT_TRUE(rests());
}

TEST_F(RaidSceneTest, skipsWhatWasWonBefore) {
    constexpr int kQuest = 91102;
    // The quest has to count as won before the scene opens, or there would be nothing to skip.
    server.player()->notes["raid"]["cleared"] = {{std::to_string(kQuest), true}};
    auto* const screen = show(new RaidScene);
    phone.run(3);
    ASSERT_TRUE(rests());
    screen->moveTo(kQuest);
    phone.run(1);
    phone.tap(160, 80);
    ASSERT_TRUE(comesToShow("1回スキップ", 0.5));
    look("raid-skips");
    EXPECT_TRUE(press("1回スキップ"));
    ASSERT_TRUE(comesToShow("ＯＫ"));
    look("raid-skipped");
    EXPECT_TRUE(press("ＯＫ"));
    EXPECT_TRUE(rests());
    // Both sides are compared: the server's notes and the open screen must agree on 3 + 1 = 4
    // coins.
    EXPECT_EQ(server.player()->notes["raid"]["coins"], 4);
    EXPECT_EQ(screen->getState().coins, 4);
}

TEST_F(RaidSceneTest, whoComesTooLateIsToldFirst) {
    Quest::QuestEnd end{.way = Quest::BattleEnd::Outdated};
    end.quest.raid = lostFight();
    end.quest.raid.questType = Quest::RaidQuest::Type::Rescue;
    // The same id as the call put into the memory below. This is how the ended fight finds the
    // call that has to go.
    end.quest.raid.rescueRequest.requestId = 5;
    RaidCall call;
    call.rescue.requestId = 5;
    RaidMemory::getInstance().takeCalls({call});
    show(RaidQuests::createScreen(end));
    // The call is gone as soon as the screen is made, before the player has confirmed anything.
    EXPECT_TRUE(RaidMemory::getInstance().getCalls().empty());
    ASSERT_TRUE(comesToShow("ＯＫ"));
    // While the message stands, the event has not been asked for. Only after the press does the
    // memory get to know it, which the wait below checks.
    EXPECT_THAT(server.takePaths(), Not(Contains("GET /vincla_battle_events/911")));
    EXPECT_TRUE(press("ＯＫ"));
    EXPECT_TRUE(phone.runUntil([] { return RaidMemory::getInstance().find(kEvent); }, 30));
    EXPECT_TRUE(rests());
}

TEST_F(RaidSceneTest, aHelperIsThankedAndTheBossRises) {
    const auto tellOfHelp = [this] {
        server.player()->notes["raid"]["helps"] = {{{"vincla_battle_event_quest_id", kBoss},
                                                    {"user_vincla_battle_event_boss_id", 31},
                                                    {"level", 1},
                                                    {"max_hp", 50000},
                                                    {"before_hp", 9000},
                                                    {"nickname", "ソラ"}}};
        server.player()->notes["raid"]["to_thank"] = {{"31", 202}};
    };
    tellOfHelp();
    show(new RaidScene);
    ASSERT_TRUE(comesToShow("ＯＫ", 4));
    look("raid-helped");
    EXPECT_TRUE(press("ＯＫ"));
    EXPECT_TRUE(rests());
    // Kept in a variable because taking the paths empties the list. The second visit below is thus
    // judged by its own requests alone.
    const auto paths = server.takePaths();
    EXPECT_THAT(paths, Contains("POST /vincla_battle_events/popup_noticed").Times(1));
    // He is told once.
    show(new RaidScene);
    EXPECT_TRUE(rests());
    EXPECT_THAT(server.takePaths(), Not(Contains("POST /vincla_battle_events/popup_noticed")));
}

// He was beaten in another quest than the one on which he comes back.
TEST_F(RaidSceneTest, aBossWhoRisesShowsWhatHasBecomeOfHisAttribute) {
    constexpr int kQuestBefore = 91110;
    // The row gives the earlier quest attribute 3, so the icon tells which of the two quests the
    // screen is showing.
    addRows<MstVinclaBattleEventQuestModel>(
        "serverId, vinclaBattleEventId, vinclaBattleEventBossId, questId, questType, "
        "bossTrademark",
        "(91110, 911, 51, 9111, 'VinclaBattleEventQuest::Boss', 3)");
    // The fixture's notes hold no bosses. This first visit brings them about, and the at() calls
    // below need the entry to exist.
    show(new RaidScene);
    ASSERT_TRUE(rests());
    sample::Json& raid = server.player()->notes["raid"];
    // Else it would change with his health as well.
    raid.at("bosses").at(std::to_string(kBoss))["stamina_trademarks"] = sample::Json::array();
    raid["helps"] = {{{"vincla_battle_event_quest_id", kQuestBefore},
                      {"user_vincla_battle_event_boss_id", 31},
                      {"level", 1},
                      {"max_hp", 50000},
                      {"before_hp", 9000},
                      {"nickname", "ソラ"}}};
    show(new RaidScene);
    ASSERT_TRUE(comesToShow("ＯＫ"));
    const auto shows = [](int attribute) {
        return countPictures("quest_attribute_icon_" + std::to_string(attribute) + ".png") > 0;
    };
    EXPECT_TRUE(press("ＯＫ"));
    // The order matters: icon 3 of the earlier quest has to appear first, and only then may icon 1
    // replace it. Checking just the end would miss a screen that never showed the old attribute.
    EXPECT_TRUE(phone.runUntil([&] { return shows(3); }, 10));
    look("raid-rises");
    EXPECT_TRUE(phone.runUntil([&] { return shows(1) && !shows(3); }, 10));
    EXPECT_TRUE(rests());
}

TEST_F(RaidSceneTest, boxesAreEmptiedAndComeAnew) {
    emptyBox();
    EXPECT_TRUE(press("はい"));
    constexpr int kSecondBox = 72;
    // The gacha keeps its id 7; only the box inside it changes.
    EXPECT_TRUE(phone.runUntil(
        [&] { return server.player()->notes["raid"]["boxes"]["7"]["box"] == kSecondBox; }, 30));
    EXPECT_TRUE(rests());
}

TEST_F(RaidSceneTest, whoeverHoldsALittleTooManyKeepsHisBox) {
    emptyBox();
    // Sets the limit one below what he owns after the draws, so he is over it by exactly one. The
    // size is cast before subtracting, since an unsigned size would wrap at 0.
    saveUser({{"max_character_total", static_cast<int64_t>(CharacterBox::all().size()) - 1},
              {"allowable_max_character_total_upper_limit", 20}});
    EXPECT_TRUE(press("いいえ"));
    // Leaves time for a change of screen, which would otherwise come after the check.
    phone.run(2);
    EXPECT_TRUE(RZScene<BoxGachaScene>::current());
}

TEST_F(RaidSceneTest, theStoreExplainsItsNewGoodsOnce) {
    // The test means something only if there is news to begin with.
    ASSERT_TRUE(ExchangeStore::RAID.hasNews());
    show(new BoxGachaScene(kEvent));
    ASSERT_TRUE(rests());
    const engine::Point store =
        rzlayout::vinclabattle_gasha::EXCHANGE_STORE_BUTTON.getCenterPoint();
    phone.tap(store.x, store.y);
    ASSERT_TRUE(phone.runUntil([] { return findLesson(); }, 20));
    look("boxes-store");
    // Where no lesson asks for a particular tap, the middle of the screen is tapped, until the
    // store's news counts as seen.
    followLessonsUntil(
        phone, [&] { return !ExchangeStore::RAID.hasNews(); }, [this] { phone.tap(160, 240); });
    EXPECT_FALSE(ExchangeStore::RAID.hasNews());
}

TEST_F(RaidSceneTest, aLostDrawIsPaidOnceAndTheBoxAskedForAnew) {
    show(new BoxGachaScene(kEvent));
    ASSERT_TRUE(rests());
    // Drops the requests of the opening, so that the counts below cover the draw alone.
    server.takePaths();
    // Only the first answer is garbled. The draw itself still counts on the server, as the tickets
    // show at the end.
    server.answer("/vincla_gachas/7/execute",
                  {.connection = TestServer::Answer::Connection::Garbles, .times = 1});
    // The second tap comes at once, while the first draw is still under way, and must not send
    // another.
    phone.tap(280, 135);
    phone.tap(280, 135);
    EXPECT_TRUE(rests());
    const auto paths = server.takePaths();
    EXPECT_THAT(paths, Contains("POST /vincla_gachas/7/execute").Times(1));
    // As the reply couldn't be read, the screen learns the box's state by asking for it again. 250
    // tickets left means that 150 were paid once; a repeated draw would leave 100.
    EXPECT_THAT(paths, Contains("GET /vincla_gachas/7").Times(1));
    EXPECT_EQ(server.player()->notes["raid"]["tickets"], 250);
}

TEST_F(RaidSceneTest, missionsTellHowFarTheAllianceIs) {
    server.player()->notes["raid"]["wins"] = 12;
    server.player()->notes["raid"]["rescues"] = 4;
    show(new RaidScene);
    EXPECT_TRUE(rests());
    phone.tap(294, 260);
    EXPECT_TRUE(comesToShow("同盟内で３０回クリア", 3));
    look("raid-missions");
    // 12 wins have passed the goal of 10, so the mission for 30 stands in its place. The 4 rescues
    // are still short of 10, so that goal is the one shown after the tap.
    EXPECT_FALSE(isShown("同盟内で１０回クリア"));
    EXPECT_TRUE(isShown("12回"));
    EXPECT_TRUE(isShown("4回"));
    phone.tap(210, 370);
    EXPECT_TRUE(comesToShow("同盟内で１０回救援に成功"));
}

TEST_F(RaidSceneTest, aCallThatRanOutIsToldOnce) {
    auto* const screen = show(new RaidScene);
    ASSERT_TRUE(rests());
    // One second in the past, so the call has already run out. The server's notes and the phone's
    // memory get the same time, or the two would disagree about the call.
    const int64_t over = Clock::wallSeconds() - 1;
    server.player()->notes["raid"]["bosses"][std::to_string(kBoss)]["send_request_expired_at"] =
        over;
    RaidMemory::getInstance().called(screen->findEntry(kBoss)->boss->userBossId, over);
    screen->refresh();
    server.takePaths();
    // First that it is over, then what has become of it.
    EXPECT_TRUE(comesToShow("ＯＫ", 0.5));
    look("raid-call-over");
    EXPECT_TRUE(press("ＯＫ"));
    EXPECT_TRUE(press("ＯＫ"));
    EXPECT_TRUE(rests());
    // Two messages were confirmed, but the server is told only once.
    EXPECT_THAT(server.takePaths(), Contains("POST /vincla_battle_events/popup_noticed").Times(1));
    show(new RaidScene);
    EXPECT_TRUE(rests());
}

}  // namespace
