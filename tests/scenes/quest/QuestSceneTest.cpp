/*
 * Plays whole battles on the test phone, from the start request to victory, defeat or a resumed
 * game. The fixture opens one scene by itself; tests that need other answers set them first and
 * open another scene, often with a crew and enemies made by battleAnswer(). From then on the state
 * of the battle logic tells how far the battle is, taps or auto play drive it, and the paths noted
 * by the server show what was asked and in which order. Many tests kill the game by opening a new
 * scene on what was kept.
 */
#include "scenes/quest/QuestScene.h"

#include <gmock/gmock.h>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "battle/taps/Timing.h"
#include "data/deck/DeckManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "db/models/master/home/MstFellowRankModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/FriendHistoryModel.h"
#include "db/models/user/QuestRecoverModel.h"
#include "db/models/user/UserConfigModel.h"
#include "framework/core/Clock.h"
#include "phone/Screen.h"
#include "resources/ContainerStore.h"
#include "resources/ResList.h"
#include "resources/ResourceController.h"
#include "sample/server/Dates.h"
#include "sample/server/Player.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/BootWatch.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/option.h"
#include "text/quest.h"
#include "ui/popup/RZLoadingPopup.h"
#include "ui/tutorial/LessonTargets.h"

namespace Quest {
namespace {

// Who strikes in each turn.
std::string striker(int id, int column, int row, int x, int health, int attack,
                    const std::string& more = {}) {
    return fighter(id, column, row, x,
                   more + R"("health":)" + std::to_string(health) + R"(,"attack_damage":)" +
                       std::to_string(attack) + R"(,"ai":{"attack_interval":1,"start_at":1},)");
}

// Ready from the start: takes 500 from a single enemy.
std::string readyCaptain() {
    return striker(1, 1, 1, 90, 1000, 60, skill(R"({"type":2,"value":500,"location":"single"})"));
}

// With two waves the second one has the boss; a single wave has none, since the flag also demands
// a wave above 1. The three allies have 1000 points each, so the crew starts with the 3000 that
// the tests compare with.
std::string battleAnswer(int waves, int enemyHealth, int enemyAttack) {
    std::string enemies;
    for (int wave = 1; wave <= waves; ++wave) {
        enemies += (wave > 1 ? "," : "") + ("{\"wave\":" + std::to_string(wave)) +
                   ",\"is_boss\":" + (wave > 1 && wave == waves ? "true" : "false") +
                   ",\"characters\":[" + striker(11, 1, 1, 230, enemyHealth, enemyAttack) + "," +
                   striker(12, 1, 2, 250, enemyHealth, enemyAttack) + "]}";
    }
    return R"({"user_quest_id":1,"background":{"file_list":["sample_battle_sea.ssd"]},)"
           R"("sounds":{"normal":"","boss":""},"allies":[)" +
           readyCaptain() + "," + striker(2, 1, 2, 70, 1000, 60) + "," +
           striker(3, 2, 1, 30, 1000, 60) + "],\"enemies\":[" + enemies + "]}";
}

// A battle on the phone, entered without the map and the screens before it.
class QuestSceneTest : public NewPlayer {
protected:
    // The decks are loaded before the scene is created, because the scene names one of them by its
    // position. As a scene is opened here already, its requests may lie in the server's list when
    // a test begins.
    QuestSceneTest() {
        DeckManager::getInstance().loadDecks();
        open(createScene());
    }
    ~QuestSceneTest() override { engine::Director::instance().reset(); }

    static QuestScene* createScene() {
        return new QuestScene(
            {.questId = 101, .areaId = 1, .deckPosition = 2, .helper = {.userId = 77}});
    }
    // The scene is an argument and so is created before the director is reset, while the former
    // scene still exists. Afterwards m_scene points to the new one.
    void open(QuestScene* scene) {
        engine::Director::instance().reset();
        m_scene = scene;
        runScreen(m_scene);
    }
    // A crew of three against waves of the same two enemies, and a boss in the last one.
    void openBattle(int waves, int enemyHealth, int enemyAttack) {
        const std::string text = battleAnswer(waves, enemyHealth, enemyAttack);
        server.answer("/quests/start.json", {.body = text});
        open(createScene());
    }
    // Asks the current scene each time, so after open() it gives the new battle. References taken
    // from it earlier belong to the old one.
    const Battle& battle() { return *m_scene->run().battle; }
    bool waitForTurn() { return waitFor(DirectorState::PlayerTurn); }
    void closeMenus() {
        // Goes back one menu at a time, five at most, so that a menu that refuses to close fails
        // the check below instead of hanging the test.
        for (int i = 0; i < 5 && m_scene->run().waits->any({Wait::Menu}); ++i) {
            goBack();
        }
        EXPECT_FALSE(m_scene->run().waits->any({Wait::Menu}));
    }
    // Taps the ally's chip the moment its fellow's attack is about to end.
    void tapChip(int place, Timing timing) {
        // Without an attacker, or with Timing::None, the chip is tapped at once. Otherwise the tap
        // waits until a tap in this very frame would be judged as the wanted timing.
        const Actor* attacking = battle().taps.currentAttacker.get();
        if (attacking && timing != Timing::None) {
            EXPECT_TRUE(phone.runUntil([&] { return judge(*attacking) == timing; }, 5));
        }
        const engine::Point point = StatusChip::at(m_scene->run(), place)->touchPoint();
        phone.tap(point.x, point.y);
    }

    bool waitFor(DirectorState state) {
        return phone.runUntil([&] { return m_scene->run().logic->state() == state; }, 30);
    }
    // The crew is too weak, and the player has seen how it ended.
    void fall() {
        TutorialProgress::set(TutorialProgress::kAllDone);
        // Two strikes of 2000 are more than the crew's 3000 points, while the enemies' 4000 each
        // outlast it.
        openBattle(1, 4000, 2000);
        ASSERT_TRUE(waitForTurn());
        m_scene->run().autoTap->setAutoPlay(true);
        ASSERT_TRUE(waitFor(DirectorState::QuestEnd));
        phone.run(9);
    }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("battle-" + name)));
    }

    // Optional, so that a test can take the resources away and play without them.
    std::optional<DeliveredResources> m_resources{std::in_place};
    QuestScene* m_scene;
};

TEST_F(QuestSceneTest, AQuestIsPlayedFromItsStartToItsClear) {
    EXPECT_TRUE(waitFor(DirectorState::WaitTitle));
    // Compares the whole list: the battle is fetched first and begun second, with no other request
    // in between.
    EXPECT_THAT(server.takePaths(),
                testing::ElementsAre("POST /quests/start.json", "POST /quests/execute.json"));
    // The next choices begin with the same crew and know who came along.
    EXPECT_EQ(DeckManager::getInstance().getActiveDeckNo(), 1u);
    EXPECT_TRUE(FriendHistoryModel::isExistsFriendHistory(77));
    phone.run(1);
    look("title");
    ASSERT_TRUE(waitFor(DirectorState::PlayerTurn));
    look("turn");
    tap(230, 150, 0.7);
    look("attack");
    m_scene->run().autoTap->setAutoPlay(true);
    EXPECT_TRUE(waitFor(DirectorState::QuestEnd));
    phone.run(1);
    look("clear");
    EXPECT_TRUE(m_scene->run().logic->isCleared());
    // A new player who leaves the game now needn't fight again.
    constexpr int kWon = 86;
    EXPECT_EQ(TutorialProgress::get(), kWon);
}

TEST_F(QuestSceneTest, CountsForTheRankingsAmongFriendsThatRunNow) {
    const MasterDatabases master;
    // Of the four rankings two are left: 7 and 6 belong to quest 101 and still run. Number 8 ended
    // at 1, and 9 belongs to quest 102.
    addRows<MstFellowRankModel>("serverId, questId, startAt, endAt, scoreCategory, contentsJson",
                                "(7, 101, 0, 4102444800, 2, '{\"type\":1}'),"
                                "(6, 101, 0, 4102444800, 0, '{\"type\":1}'),"
                                "(8, 101, 0, 1, 2, '{\"type\":1}'),"
                                "(9, 102, 0, 4102444800, 2, '{\"type\":1}')");
    // The fixture's scene was created before these rows existed, so another one is needed to find
    // them.
    open(createScene());
    ASSERT_TRUE(waitFor(DirectorState::WaitTitle));
    ASSERT_EQ(battle().quest.fellowRanks.size(), 2u);
    EXPECT_EQ(battle().quest.fellowRanks[0].rankingId, 7);
    // Counted, but never shown.
    EXPECT_EQ(battle().quest.fellowRanks[1].rankingId, 6);
}

// The server has taken the stamina, but nobody hears of it.
TEST_F(QuestSceneTest, StaminaIsTakenOnceAlsoWhenTheReplyIsLost) {
    server.setUserValue("stamina", 20);
    // Only the day's first clear costs nothing.
    server.player()->quests["101"] = {
        {"quest_id", 101},
        {"counter", 1},
        {"clear_counter", 1},
        {"last_cleared_started_at", sample::dateText(Clock::wallSeconds())}};
    // Breaks the connection for one request only, so that the retry gets through.
    server.answer("/quests/execute.json",
                  {.connection = GameServer::Answer::Connection::BreaksAtOnce, .times = 1});
    // The one before may have its price already, and a repeated start gets the same answer.
    open(
        new QuestScene({.questId = 101, .areaId = 1, .deckPosition = 1, .helper = {.userId = 77}}));
    ASSERT_TRUE(comesToShow("リトライ", 0.5));
    look("start-lost");
    ASSERT_TRUE(tapText(phone, "リトライ"));
    EXPECT_TRUE(waitFor(DirectorState::WaitTitle));
    // One price of 4 off the 20. Had the retry been charged as well, 12 would be left. The game's
    // own figure must agree with the server's.
    EXPECT_EQ(server.userValue("stamina"), 16);
    EXPECT_EQ(UserDataManager::getInstance().createUserData().getCurrentStamina(), 16);
}

// It has begun there, and all that the battle needs came before.
TEST_F(QuestSceneTest, ADamagedReplyToTheBeginningDoesntCostTheBattle) {
    // Three kinds of damage: text that isn't JSON, nothing at all, and JSON with a number where
    // the user is expected.
    for (const char* body : {"<html>", "", "{\"current_user\":7}"}) {
        server.answer("/quests/execute.json", {.body = body});
        open(createScene());
        EXPECT_TRUE(waitFor(DirectorState::WaitTitle)) << body;
    }
}

TEST_F(QuestSceneTest, AnAnswerThatMakesNoBattleIsRefusedWithAPopup) {
    TutorialProgress::set(TutorialProgress::kAllDone);
    // Can be read, unlike markup, but has no allies and a wave without characters.
    const std::string nobody = R"({"user_quest_id":1,"allies":[],"enemies":[{"wave":1}]})";
    for (const std::string& body : {std::string("{}"), std::string("<html>"), nobody}) {
        server.answer("/quests/start.json", {.body = body});
        open(createScene());
        // Drops the requests of the scenes before, so that an execute found below could only come
        // from this one.
        server.takePaths();
        const auto isRefused = [] { return isShown(rzresource::common::UNEXPECTED_ERROR_MSG); };
        ASSERT_TRUE(phone.runUntil(isRefused, 20)) << body;
        phone.run(0.5);
        look("refused");
        tap(rzresource::common::OK_STR);
        EXPECT_FALSE(isRefused());
        EXPECT_THAT(server.takePaths(),
                    testing::Not(testing::Contains("POST /quests/execute.json")));
    }
}

TEST_F(QuestSceneTest, WhetherToTryAgainIsAskedInPlaceOfTheDownload) {
    TutorialProgress::set(TutorialProgress::kAllDone);
    // Its download would be in the way of the list, by which the server tells where the files are.
    engine::Director::instance().reset();
    auto& controller = ResourceController::getInstance();
    ASSERT_TRUE(controller.startUpdateCheck({}, false));
    // The check goes on in steps until it reports that nothing is left to do; after that the list
    // of files can be searched.
    ASSERT_TRUE(phone.runUntil([&] { return !controller.continueUpdateCheck(); }, 20));
    const auto& entries = ResList::current->entries();
    // Fighter 2 belongs to the crew that openBattle() sends, so the battle can't do without this
    // file.
    const auto lacking = std::ranges::find_if(entries, [](const ResEntry& entry) {
        return entry.type == "character" && entry.contentId == 2;
    });
    ASSERT_NE(lacking, entries.end());
    // The file is missing on the phone, and the server refuses it once. The first download
    // therefore fails and the second one brings it.
    ContainerStore::remove(lacking->localPath());
    server.answer("/res/" + lacking->name, {.status = 404, .times = 1});
    openBattle(1, 4000, 20);
    ASSERT_TRUE(comesToShow(rzresource::initialize::RETRY, 0.5));
    look("download-failed");
    // The question replaces the loading popup; both at once would cover each other.
    EXPECT_FALSE(LessonTargets::findBelow<RZLoadingPopup>(*m_scene));
    ASSERT_TRUE(tapText(phone, rzresource::initialize::RETRY));
    EXPECT_TRUE(waitForTurn());
}

// What the map shows is out of date then.
TEST_F(QuestSceneTest, AQuestThatTheServerRefusesIsLookedUpAnew) {
    TutorialProgress::set(TutorialProgress::kAllDone);
    server.answer("/quests/start.json",
                  {.status = 400, .body = R"({"error":{"code":61,"message":"over"}})"});
    open(createScene());
    ASSERT_TRUE(comesToShow("over", 0.5));
    // Empties the list before the tap, so that the quest request found afterwards is the result of
    // closing the popup.
    server.takePaths();
    EXPECT_TRUE(tapText(phone, rzresource::common::OK_STR));
    EXPECT_TRUE(phone.runUntil(
        [&] {
            return std::ranges::any_of(server.takePaths(), [](const std::string& path) {
                return path.starts_with("GET /user_quest");
            });
        },
        20));
}

// Its map would lead to the battle again at once, for ever.
TEST_F(QuestSceneTest, ANewPlayerWhoseFirstBattleIsRefusedComesToTheTitle) {
    const BootWatch boot;
    // The way back depends on the tutorial, so the test makes sure that it is still running. Other
    // tests set it to done first in order to get the usual way.
    ASSERT_TRUE(TutorialProgress::isInTutorial());
    server.answer("/quests/start.json",
                  {.status = 500, .body = R"({"error":{"code":1,"message":"over"}})"});
    open(new QuestScene({.questId = 101,
                         .areaId = MstAreaModel::TUTORIAL_AREA_ID,
                         .deckType = DECK_TYPE_NORMAL,
                         .deckPosition = 1}));
    ASSERT_TRUE(comesToShow("over", 0.5));
    // The new start must wait for the player's OK, not come together with the message.
    EXPECT_FALSE(boot.hasBegun());
    EXPECT_TRUE(tapText(phone, rzresource::common::OK_STR));
    EXPECT_TRUE(phone.runUntil([&boot] { return boot.hasBegun(); }, 5));
}

// In place of an empty one.
TEST_F(QuestSceneTest, FromADamagedBattleTheGameBeginsAnewWithoutIt) {
    const BootWatch boot;
    // By the player's turn a battle has been kept. The check of its data makes sure of that, as
    // there would be nothing to damage otherwise.
    ASSERT_TRUE(waitForTurn());
    QuestRecoverModel kept = QuestRecoverModel::load();
    ASSERT_NE(kept.data, "");
    kept.data = "damaged";
    kept.save(true);
    // Resuming reads the kept row, finds it unusable and starts the game over. The row has to be
    // emptied on the way, or the next start would meet the same damage.
    open(new ResumedQuestScene);
    EXPECT_TRUE(boot.hasBegun());
    EXPECT_EQ(QuestRecoverModel::load().data, "");
}

TEST_F(QuestSceneTest, StandsStillBehindAStoryAndGoesOnAfterIt) {
    ASSERT_TRUE(waitFor(DirectorState::StartTitle));
    BattleRun& battle = m_scene->run();
    // The first one can't be read and is over at once; the second one is still being fetched.
    Scenario brief;
    brief.timings = {{{85, 1}}};
    Scenario story{.scenarioName = "story"};
    story.timings = {{{70, 1}}};
    // The stories are put into the running battle after its title has begun and before the turn
    // starts, where the wait for them is expected.
    battle.battle->quest.scenarios = {brief, story};
    ASSERT_TRUE(waitFor(DirectorState::PlayerTurnStart));
    ASSERT_TRUE(battle.waits->any({Wait::Story}));
    // The elements count their ticks while the battle moves, so the same number after half a
    // second means that it stands still.
    const int ticks = battle.elements->tickCount();
    phone.run(0.5);
    EXPECT_EQ(battle.elements->tickCount(), ticks);
}

// It is in maintenance by now.
TEST_F(QuestSceneTest, AVictoryIsKeptBeforeTheServerHearsOfItsStory) {
    TutorialProgress::set(TutorialProgress::kAllDone);
    std::string text = battleAnswer(1, 100, 20);
    // Takes off the closing brace of the answer, so that the scenario can be added as one more
    // member before the brace is set again.
    text.pop_back();
    text += R"(,"scenario":[{"id":5,"timing":[{"args":[85,1]}]}]})";
    server.answer("/quests/start.json", {.body = text});
    server.answer("/scenarios/read", {.status = 503});
    open(createScene());
    ASSERT_TRUE(waitForTurn());
    m_scene->run().autoTap->setAutoPlay(true);
    ASSERT_TRUE(waitFor(DirectorState::QuestEnd));
    const auto isUnheard = [] { return isShown(rzresource::initialize::RETRY); };
    // Nobody knows how many advices and screens lie between the victory and the story, so it
    // closes an advice if there is one, taps the screen otherwise, and stops when the retry is
    // offered.
    ASSERT_TRUE(repeatUntil(phone, isUnheard, [this] {
        if (!tapText(phone, rzresource::common::OK_STR)) {  // of an advice
            phone.tap(160, 200);
        }
    }));
    EXPECT_THAT(server.takePaths(), testing::Contains("POST /scenarios/read"));
    // The server has refused to hear of the story, yet the report of the victory is already kept
    // and would survive a killed game.
    EXPECT_THAT(QuestRecoverModel::load().report, testing::HasSubstr(R"("user_quest_id":1)"));
}

TEST_F(QuestSceneTest, AChainOfThreeGrowsAndTheEnemiesStrikeBackUntilTheBossComes) {
    openBattle(2, 400, 20);
    ASSERT_TRUE(waitForTurn());
    look("three");
    tapChip(0, Timing::None);
    // The next tap needs somebody whose attack it can be measured against. Without this wait
    // tapChip() would find no attacker and tap at once.
    phone.runUntil([&] { return battle().taps.currentAttacker.get() != nullptr; }, 5);
    tapChip(1, Timing::Perfect);
    phone.run(0.1);
    // The first tap starts the chain and doesn't count, so the second one makes it 1 and raises
    // the factor above 1.
    EXPECT_EQ(battle().taps.chainCount, 1);
    EXPECT_GT(battle().taps.chainFactor, 1);
    look("chain");
    // Waits until the second ally attacks; otherwise the third tap would be timed by the first
    // one's attack.
    phone.runUntil([&] { return battle().taps.currentAttacker->originalSlotIndex == 1; }, 5);
    tapChip(2, Timing::Perfect);
    EXPECT_TRUE(waitFor(DirectorState::EnemyTurn));
    phone.runUntil([&] { return battle().field.status.teamHp < 3000; }, 10);
    look("enemies");
    EXPECT_LT(battle().field.status.teamHp, 3000);
    m_scene->run().autoTap->setAutoPlay(true);
    EXPECT_TRUE(waitFor(DirectorState::BossWarning));
    phone.run(0.5);
    look("boss");
    EXPECT_TRUE(waitFor(DirectorState::QuestEnd));
    EXPECT_TRUE(m_scene->run().logic->isCleared());
}

TEST_F(QuestSceneTest, ASkillStrikesTheEnemyThatAFingerHasChosen) {
    openBattle(1, 4000, 20);
    ASSERT_TRUE(waitForTurn());
    phone.run(1);
    const Party& enemies = battle().field.enemies;
    // Remembers who is the target without any choice, then picks the other enemy, so that the
    // change can be seen.
    const Actor* const first = battle().taps.targetActor.get();
    const Actor* const chosen =
        enemies.find([first](const Actor& enemy) { return &enemy != first; });
    ASSERT_TRUE(chosen);
    tap(chosen->transform.x, chosen->transform.y + 20, 0.5);
    EXPECT_EQ(battle().taps.targetActor.get(), chosen);
    look("target");

    const engine::Point chip = StatusChip::at(m_scene->run(), 0)->touchPoint();
    // The same finger does two things: held still it explains the skill, and moved by 60 before it
    // is lifted it sets the skill off.
    phone.touchBegan(0, chip.x, chip.y);
    phone.run(1);
    look("skill-explained");
    phone.touchMoved(0, chip.x, chip.y + 60);
    phone.touchEnded(0, chip.x, chip.y + 60);
    phone.run(0.7);
    look("skill");
    // The captain's skill takes 500 from a single enemy: 4000 becomes 3500 for the chosen one, and
    // the other keeps his 4000.
    EXPECT_TRUE(phone.runUntil([&] { return chosen->parameter.health == 3500; }, 10));
    enemies.each([&](const Actor& enemy) {
        EXPECT_EQ(enemy.parameter.health, &enemy == chosen ? 3500 : 4000);
    });
    // The turn is still the player's, and everybody can attack.
    EXPECT_TRUE(phone.runUntil([&] { return m_scene->run().logic->mayPlayerAct(); }, 10));
    EXPECT_TRUE(StatusChip::at(m_scene->run(), 0)->mayBeTapped());
    EXPECT_GT(battle().field.allies.at(0)->skill.remainingTurns, 0);
}

TEST_F(QuestSceneTest, AFallenPartyGoesOnForOneJewelAlsoWhenTheGameIsKilledMeanwhile) {
    ASSERT_NO_FATAL_FAILURE(fall());
    look("fallen");
    server.takePaths();
    // The reply stays away for three seconds, so that the game can be killed after the payment was
    // sent and before it was confirmed.
    server.answer("/quest_continues/execute", {.delay = std::chrono::seconds(3)});
    phone.tap(116, 102);
    std::vector<std::string> paths;
    phone.runUntil(
        [&] {
            // Taking the paths empties the server's list, so they are gathered here over several
            // looks until both requests have come.
            std::ranges::copy(server.takePaths(), std::back_inserter(paths));
            return paths.size() == 2;
        },
        20);
    EXPECT_THAT(paths, testing::ElementsAre("GET /quest_continues/confirm",
                                            "POST /quest_continues/execute"));

    // Nobody knows whether the jewel was taken: the same payment is asked for again.
    const std::optional<BattleSave> save = loadKeptBattle();
    ASSERT_TRUE(save);
    server.answer("/quest_continues/execute", {});
    open(new QuestScene(*save));
    EXPECT_TRUE(waitForTurn());
    // The resumed battle repeats the payment without asking the player again: the confirm request
    // is missing. It then stands with its full 3000 points and one continue.
    EXPECT_THAT(server.takePaths(), testing::ElementsAre("POST /quest_continues/execute"));
    EXPECT_EQ(battle().field.status.teamHp, 3000);
    EXPECT_EQ(battle().progress.continues, 1);
    phone.run(1);
    look("continued");
}

TEST_F(QuestSceneTest, NobodyPaysToGoOnWhileThePaymentCannotBeKept) {
    ASSERT_NO_FATAL_FAILURE(fall());
    server.takePaths();
    {
        const ExpectedErrors errors;
        // Files can't grow beyond this size within the block, so keeping the battle with its
        // payment fails. The payment has to be kept before it is sent, so the server must hear
        // nothing but the confirm request.
        const FileSizeLimit full(200);
        tap(116, 102, 3);
    }
    EXPECT_THAT(server.takePaths(), testing::ElementsAre("GET /quest_continues/confirm"));
    ASSERT_TRUE(loadKeptBattle());
    EXPECT_EQ(loadKeptBattle()->quest.continueState.value, -1);
    look("not-paid");
}

TEST_F(QuestSceneTest, AFallenPartyWaitsForWhoCannotReadTheNews) {
    ASSERT_NO_FATAL_FAILURE(fall());
    // Both requests fail: going on is refused, and the news that should explain it can't be read.
    // OK and then abort must lead back to the same question, with the battle still there.
    server.answer("/quest_continues/confirm", {.status = 450});
    server.answer("/messagings.json?page=1", {.status = 500});
    phone.tap(116, 102);
    for (const std::string button : {rzresource::common::OK_STR, rzresource::common::ABORT}) {
        ASSERT_TRUE(press(button)) << button;
    }
    phone.run(3);
    EXPECT_TRUE(m_scene->isRunning());
    EXPECT_TRUE(isShown(rzresource::quest::CONTINUE_1));
}

TEST_F(QuestSceneTest, WhoGivesUpComesBackToTheMap) {
    ASSERT_NO_FATAL_FAILURE(fall());
    tap(204, 102);
    look("declined");
    tap(116, 76);
    look("given-up");
    tap(rzresource::common::OK_STR, 3);
    look("left");
    // A battle that was given up must be forgotten, or the next start of the game would bring it
    // back.
    EXPECT_FALSE(isBattleKept());
}

TEST_F(QuestSceneTest, IsPlayedWithoutAnyPicturesAndAnimations) {
    // Taken away before the battle is opened, so the new scene finds nothing to show from the
    // beginning. The rules must work without it.
    m_resources.reset();
    openBattle(2, 100, 20);
    ASSERT_TRUE(waitForTurn());
    m_scene->run().autoTap->setAutoPlay(true);
    EXPECT_TRUE(waitFor(DirectorState::QuestEnd));
    EXPECT_TRUE(m_scene->run().logic->isCleared());
}

// Frames that come late, early or twice show less of the battle, or more, but change nothing.
TEST_F(QuestSceneTest, OneSeedGivesOneBattleAtEveryFrameRate) {
    const auto fight = [this](const std::vector<float>& moreFrames) {
        openBattle(2, 300, 20);
        EXPECT_TRUE(waitFor(DirectorState::WaitTitle));
        // The seed is set after loading and before the first turn, so that each fight draws the
        // same numbers from its beginning.
        m_scene->run().battle->random = BattleRandom(5);
        m_scene->run().autoTap->setAutoPlay(true);
        size_t frame = 0;
        EXPECT_TRUE(phone.runUntil(
            [&] {
                if (!moreFrames.empty()) {
                    // Adds one more update to each look, with lengths that take turns: 0.001 comes
                    // first because the counter goes up before it is used, then 0.02, then 0.05,
                    // and so on.
                    m_scene->update(moreFrames[++frame % moreFrames.size()]);
                }
                return m_scene->run().logic->state() == DirectorState::QuestEnd;
            },
            60));
        const Progress& progress = battle().progress;
        // Attacks, hits of the taps, turns and remaining points would differ if the length of a
        // frame had an influence on the battle.
        return std::tuple(progress.attacks, progress.perfectTaps, progress.goodTaps,
                          progress.battleTurns, battle().field.status.teamHp);
    };
    const auto steady = fight({});
    EXPECT_EQ(fight({0.05f, 0.001f, 0.02f}), steady);
}

TEST_F(QuestSceneTest, AFingerAmongTheChipsEndsAutoPlay) {
    // With 100,000 points the enemies can't fall during the test, so auto play ends by a finger
    // and not by the end of the battle.
    openBattle(1, 100'000, 20);
    ASSERT_TRUE(waitForTurn());
    m_scene->run().autoTap->setAutoPlay(true);
    // This place lies outside the chips and leaves auto play on, unlike the two places below.
    phone.tap(160, 300);
    EXPECT_TRUE(m_scene->run().autoTap->isAutoPlay());
    const engine::Point chip = StatusChip::at(m_scene->run(), 0)->touchPoint();
    for (const engine::Point& place : {engine::Point{160, 200}, chip}) {
        // Switched on again, because the tap of the round before has ended it.
        m_scene->run().autoTap->setAutoPlay(true);
        phone.tap(place.x, place.y);
        EXPECT_FALSE(m_scene->run().autoTap->isAutoPlay()) << place.x;
    }
}

TEST_F(QuestSceneTest, MenusHoldTheBattleAndShowHowItStands) {
    openBattle(1, 4000, 20);
    ASSERT_TRUE(waitForTurn());
    phone.run(1);
    tap(30, 467);
    look("pause");
    // Remembered while the menu holds the battle; the larger count at the end shows that it went
    // on after the menus were closed.
    const int ticks = m_scene->run().elements->tickCount();
    EXPECT_TRUE(m_scene->run().waits->any({Wait::Menu}));
    goBack();
    EXPECT_FALSE(m_scene->run().waits->any({Wait::Menu}));

    // From the menu to each of those that it leads to, and back.
    const struct {
        const char* name;
        float x, y;
    } kMenus[]{
        {"captains", 78, 279}, {"drops", 238, 229}, {"effects", 78, 179}, {"retire", 238, 179}};
    // The menu is opened anew for each entry, since closeMenus() closes the entry and the menu
    // below it.
    for (const auto& [name, x, y] : kMenus) {
        tap(30, 467);
        tap(x, y);
        look(std::string("menu-") + name);
        closeMenus();
    }

    // What the crew's points have reached, with an explanation of one, and what is in force.
    tap(30, 467);
    tap(78, 179);
    tap(160, 240);
    look("menu-team-skills");
    tap(100, 290);
    look("menu-team-skill");
    closeMenus();
    tap(150, 467);
    look("menu-in-force");
    EXPECT_TRUE(m_scene->run().waits->any({Wait::Menu}));
    goBack();
    EXPECT_TRUE(m_scene->run().logic->mayPlayerAct());
    EXPECT_GT(m_scene->run().elements->tickCount(), ticks);
}

TEST_F(QuestSceneTest, OptionsHoldAtOnceAndLeadBackToTheMenu) {
    openBattle(1, 4000, 20);
    ASSERT_TRUE(waitForTurn());
    phone.run(1);
    tap(30, 467);
    tap(rzresource::quest::MENU_OPTION);
    look("menu-options");
    const char* const kSupport = "user_config_support_effect";
    // Both calls pass the same true, so the different result after the tap can only come from the
    // setting that was stored.
    EXPECT_TRUE(UserConfigModel::loadSetting(kSupport, true));
    tap(256, 185, 0.5);
    look("menu-options-changed");
    EXPECT_FALSE(UserConfigModel::loadSetting(kSupport, true));
    tap(rzresource::option::BACK);
    // Going back from the options leads to the menu they were opened from, not straight into the
    // battle.
    EXPECT_TRUE(isShown(rzresource::quest::MENU_RETIRE));
}

TEST_F(QuestSceneTest, AKilledGameComesBackToItsWaveAndTurn) {
    openBattle(3, 100, 20);
    ASSERT_TRUE(waitForTurn());
    m_scene->run().autoTap->setAutoPlay(true);
    // The waves are counted from 0 here, so 1 is the second of three. That leaves a wave before it
    // and one after it.
    ASSERT_TRUE(phone.runUntil([&] { return battle().progress.wave == 1; }, 60));
    ASSERT_TRUE(waitForTurn());
    // Copied before the next scene opens, because battle() then answers with the resumed one.
    const int64_t health = battle().field.status.teamHp;
    const int turns = battle().progress.battleTurns;
    // Nothing of the running game is asked any more.
    open(new ResumedQuestScene);
    ASSERT_TRUE(waitForTurn());
    look("resumed");
    EXPECT_EQ(battle().progress.wave, 1);
    EXPECT_EQ(battle().progress.battleTurns, turns);
    EXPECT_EQ(battle().field.status.teamHp, health);
    // Both enemies of the wave stand again, since the game resumes at the beginning of a turn in
    // which nobody has been struck yet.
    EXPECT_EQ(battle().field.enemies.count(&Actor::isStanding), 2);
    m_scene->run().autoTap->setAutoPlay(true);
    EXPECT_TRUE(waitFor(DirectorState::QuestEnd));
    EXPECT_TRUE(m_scene->run().logic->isCleared());
}

}  // namespace
}  // namespace Quest
