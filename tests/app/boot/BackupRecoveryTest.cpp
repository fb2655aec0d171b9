/*
 * Plays through what the player is asked at the start when a battle was left unfinished. The
 * fixture keeps a co-op battle, and each test shows the recovery layer on an empty screen, presses
 * its popups and checks the texts that follow, the requests to the server or what is still kept.
 * The layer's callback tells a test that the recovery is over.
 */
#include "app/boot/BackupRecoveryLayer.h"

#include <gmock/gmock.h>

#include "battle/actors/BattleSave.h"
#include "data/boardgame/BoardRecord.h"
#include "db/models/master/world/MstAreaModel.h"
#include "phone/Screen.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/questresult/FinishText.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"
#include "text/initialize.h"
#include "ui/scene/ScreenEntries.h"

namespace {

constexpr int kPartners = 2;

class BackupRecoveryTest : public FrameTest {
protected:
    // Runs before each test, so each one begins with a kept battle of quest 9 in room 5.
    BackupRecoveryTest() {
        Quest::Battle battle;
        battle.quest.userQuestId = 9;
        battle.quest.waves.resize(1);
        battle.quest.multiBattleData.isMultiBattle = true;
        battle.quest.multiBattleData.userCoopRoomId = 5;
        Quest::keepCoopBattle(battle, kPartners);
        // A resumed battle opens an empty screen in place of a real one.
        ScreenEntries::resumedBattle.leadTo<Screen>();
    }
};

// Whoever drops a battle of the board gives up the voyage, which may cost a lap.
TEST_F(BackupRecoveryTest, ADroppedBattleOfTheBoardWarnsOfTheLostLap) {
    using namespace rzresource::initialize;
    // On lap 1 there is no lap to lose, so the second sentence may show only for lap 2.
    for (const int lap : {1, 2}) {
        Quest::Battle battle;
        battle.quest.userQuestId = 9;
        battle.quest.areaId = MstAreaModel::MAPGAME_QUEST_AREA_ID;
        battle.quest.waves.resize(1);
        battle.quest.multiBattleData.isMultiBattle = true;
        // Takes the place of the battle that the fixture has kept.
        Quest::keepCoopBattle(battle, kPartners);
        BoardRecord::getInstance().play().lapLevel = lap;
        auto* screen = show(new Screen);
        screen->addLayerAboveAllFront(BackupRecoveryLayer::create([](RZSceneBase*) {}));
        // The first "no" declines to resume and brings up the warning.
        EXPECT_TRUE(press(rzresource::common::NO_STR));
        EXPECT_TRUE(comesToShow("バトル中のデータは消えてしまいますが"));
        EXPECT_EQ(isShown("その場合、周回Lvが低下します"), lap == 2);
    }
}

// Else the player would see it only at the start after this one, and play on before.
TEST_F(BackupRecoveryTest, AKeptResultFollowsTheBattleThatTheServerHasClosed) {
    ScreenEntries::resumedQuestResult.leadTo<Screen>();
    FinishedQuest quest;
    quest.areaId = quest.questId = 1;
    // The result has to be stored before the layer is made, which is to find it after the battle.
    KeptQuestResult{finishText(""), quest}.save();
    auto* screen = show(new Screen);
    static_cast<engine::Node*>(screen)->addChild(BackupRecoveryLayer::create([](RZSceneBase*) {}));
    EXPECT_TRUE(press(rzresource::common::NO_STR));
    // Confirms that the battle is dropped; only then may the kept result be announced.
    EXPECT_TRUE(press(rzresource::common::YES_STR));
    EXPECT_TRUE(comesToShow(rzresource::initialize::UNREAD_REWARD_FOUND));
    // The result is stored outside the test, and would turn up in later ones.
    KeptQuestResult::forget();
}

// On the home screen the next quest would take its place.
TEST_F(BackupRecoveryTest, ABattleIsOfferedOnceTheLineIsBack) {
    constexpr auto kGone = GameServer::Answer::Connection::BreaksAtOnce;
    // The question for the battle breaks three times and the one for the update once, after which
    // both get through.
    server.answer("/quests/exist.json", {.connection = kGone, .times = 3});
    server.answer("/client_requirements/need_update", {.connection = kGone, .times = 1});
    bool hasEnded = false;
    auto* screen = show(new Screen);
    static_cast<engine::Node*>(screen)->addChild(
        BackupRecoveryLayer::create([&](RZSceneBase*) { hasEnded = true; }));
    // Stops at whichever comes first, so that a recovery that ends without asking fails at the
    // next line and not by running out of time.
    EXPECT_TRUE(phone.runUntil([&] { return hasEnded || overlay.popup; }, 20));
    ASSERT_FALSE(hasEnded);
    // The retry has to ask for the battle again, not skip it.
    overlay.press(POPUP_BUTTON_RETRY);
    EXPECT_TRUE(comesToShow(rzresource::initialize::BATTLE_DATA_FOUND));
}

// He would wait for him, and the server would count on him.
TEST_F(BackupRecoveryTest, ThePartnerHearsThatTheBattleIsDropped) {
    std::string told;
    bool wasKept = false;
    server.setObserver([&](const GameServer::Request& request) {
        if (request.path == "/coops/interrupt") {
            told = request.body;
            // Noted at the moment of the request, as the battle must be forgotten only after the
            // partner has been told.
            wasKept = Quest::isBattleKept();
        }
    });
    bool hasEnded = false;
    auto* screen = show(new Screen);
    static_cast<engine::Node*>(screen)->addChild(
        BackupRecoveryLayer::create([&](RZSceneBase*) { hasEnded = true; }));
    ASSERT_TRUE(comesToShow(rzresource::initialize::BATTLE_DATA_FOUND));
    EXPECT_TRUE(press(rzresource::common::NO_STR));
    EXPECT_TRUE(press(rzresource::common::YES_STR));
    EXPECT_TRUE(phone.runUntil([&] { return hasEnded; }, 10));
    // The observer holds references to the locals above, so it is removed before they go.
    server.setObserver({});
    EXPECT_THAT(told, testing::AllOf(testing::HasSubstr("retire_point"),
                                     testing::HasSubstr(R"("teban":2)")));
    // Still kept during the request, gone at the end: if telling fails midway, the battle is not
    // yet lost.
    EXPECT_TRUE(wasKept);
    EXPECT_FALSE(Quest::isBattleKept());
}

}  // namespace
