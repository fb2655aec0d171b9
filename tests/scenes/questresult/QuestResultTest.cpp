/*
 * Checks how the reply to a finished quest is read, stored, kept for the next start and shown,
 * with a scripted server and a simulated phone. Typically a test queues a reply built by
 * finishText, then has it loaded into the shared QuestResultParameter, either directly through
 * finish() or by showing QuestResultScene, which loads it by itself. The reply must be queued
 * before either of them asks for it. After that the test reads the user tables, the parsed result
 * and the kept copy, or taps through the screens and looks for texts. The tests of an earlier
 * victory and of errands go round the parameter: they send a stored report, or hand over a reply
 * built in the test.
 */
#include <gmock/gmock.h>

#include <mutex>

#include "data/character/CharacterDataManager.h"
#include "data/errand/Gifts.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/master/MstArea.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstQuest.h"
#include "db/models/Rows.h"
#include "db/models/master/home/MstFellowRankModel.h"
#include "db/models/master/home/MstFellowRankScoreModel.h"
#include "db/models/master/voyage/MstVoyageQuestMissionLevelModel.h"
#include "db/models/master/voyage/MstVoyageQuestMissionRewardModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/QuestRecoverModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/KorvelCommon.h"
#include "phone/Screen.h"
#include "scenes/questresult/EarlierVictory.h"
#include "scenes/questresult/HelperResultScene.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/questresult/QuestResultScene.h"
#include "scenes/questresult/QuestRewards.h"
#include "scenes/questresult/RankingResultScene.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/ScriptedServer.h"
#include "tests/scenes/questresult/FinishText.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"
#include "text/helper_result.h"
#include "text/initialize.h"
#include "text/ranking_result.h"
#include "text/shop.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scene/ScreenEntries.h"

using namespace rzresource;

namespace {

// Must stay equal to the content_id of the meat in kGains, or meat() looks up an item that the
// reply never gave.
constexpr int64_t kMeat = 1012;
constexpr int kBook = 12'011;  // counted as one of the other items

// Four drops, of which three can be read: meat, a luck item and a character. The fourth has a
// content type that is unknown and must be passed over without spoiling the rest. The trailing
// comma is needed, since finishText puts more members right behind. As "quest_drops" stands here,
// finishText writes no null for it, so a test that uses kGains can't give "quest_drops" in
// "others".
const std::string kGains =
    R"("available_money":300,"available_exp":80,"available_dpoint":5,"quest_initial_clear":true,)"
    R"("user_quest_library":{"id":1,"counter":1,"clear_counter":1},)"
    R"("quest_drops":[{"quest_drop":{"content_type":"item_stamina_recover_meat",)"
    R"("content_id":1012,"quantity":3}},{"quest_drop":{"content_type":"item_luck_drop",)"
    R"("content_id":12011,"quantity":2}},{"user_character":{"id":77,"character_id":2,)"
    R"("quantity":1,"level":1,"new_character":true}},{"quest_drop":{"content_type":"?"}}],)";

// Has no "quest_drops", so finishText writes that member as null and a test may replace it through
// "others".
const std::string kFewGains = R"("available_money":500,"available_exp":10,)";

// Gives each test a player who has just won quest 101 of area 1, with the master rows that this
// quest needs. Nothing is sent until the test queues an answer and loads it.
class QuestResultTest : public FrameTest {
protected:
    QuestResultTest() {
        addRows<masterdb9::MstArea>("areaId, name", "(1, 'はじまりの入り江')");
        addRows<masterdb3::MstQuest>("areaId, questId, questName, clientVersionLimit, enable",
                                     "(1, 101, '見張り台の訓練', '', 1)");
        FinishedQuest quest = finishedQuest(1, 101);
        // Waves are counted from 0 here but from 1 in the request: wave 2 with skill 123 is sent
        // as {"wave":3,"skill":123}, which CountsEverythingOnce checks.
        quest.record.addSkillUse(2, 123);
        parameter.setParameter(quest);
    }

    // The members must be empty or end in a comma, because finishText goes on with the next member
    // directly. A name in "others" must be one that finishText writes as null: the value is put in
    // the place of that null, and a name that isn't found there makes the replacement throw.
    void answerFinish(const std::string& members,
                      const std::map<std::string, std::string>& others = {}) {
        server.answer("/quests/finish", {.body = finishText(members, others)});
    }
    // Runs the phone until loadParameter has called back and returns the code it gave, so that a
    // test can read the stored data in its next line.
    int finish() {
        return runToEnd(
            [this](const AsyncCallback& done) { parameter.loadParameter(agent, done); });
    }
    // The last screen of the result, with the tick that asks the helper to be a friend.
    void showHelper() {
        struct Next : Screen {
            explicit Next(ScreenEntries::CREATE_FROM) {}
        };
        // Leaving the helper leads home, so home is pointed at an empty screen. The tests that use
        // this can then tell that the player has left by the exit button being gone.
        ScreenEntries::home.leadTo<Next>();
        answerFinish(kGains);
        // A failed ASSERT leaves this method but not the test that called it, which then goes on
        // without the helper screen.
        ASSERT_EQ(finish(), ASYNC_RESULT_SUCCESS);
        show(new HelperResultScene(false));
        ASSERT_TRUE(comesToShow(helper_result::EXIT_BUTTON, 1));
    }
    static int meat() {
        return UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(kMeat);
    }

    // One object for the whole program, so what an earlier test put there is still in it until the
    // constructor sets this test's quest.
    QuestResultParameter& parameter = QuestResultParameter::getInstance();
};

// The same gains are checked twice, after the reply and after its kept copy is read. A copy that
// was counted again would show at once, for example as 6 pieces of meat where 3 are right.
TEST_F(QuestResultTest, CountsEverythingOnce) {
    // One more of those who were dropped.
    answerFinish(kGains, {{"quest_clear_bonuses",
                           R"([{"user_character":{"id":77,"character_id":2,"quantity":2}}])"}});
    EXPECT_EQ(finish(), ASYNC_RESULT_SUCCESS);
    EXPECT_THAT(server.takeRequests().at(0).body,
                testing::HasSubstr(R"("wave_skill":[{"wave":3,"skill":123}])"));
    // Character 77 comes with quantity 1 among the drops and with 2 in the clear bonus. These are
    // totals and not additions, so 2 is right and 3 would be wrong.
    const auto expectGains = [this] {
        EXPECT_EQ(meat(), 3);
        EXPECT_EQ(UserDataManager::getInstance().getUserItemQuantity(kBook), 2);
        EXPECT_EQ(UserModel::getSelf().level, 2);
        EXPECT_TRUE(UserQuestModel::isClearQuest({1, 101}));
        const auto row = findRows<UserCharacterModel>(UserCharacterModel::ServerId == 77).first();
        ASSERT_TRUE(row);
        EXPECT_EQ(row->quantity, 2);
        // The drop of the unknown type is left out: four in the reply, three here.
        EXPECT_EQ(parameter.result().drops.size(), 3u);
        // What the player had before is the new total less the gain: 1300 - 300 = 1000 for the
        // money, and 25 - 5 = 20 for the jewels.
        EXPECT_EQ(parameter.result().getMoneyBefore(), 1000);
        EXPECT_EQ(parameter.result().getJewelsBefore(), 20);
    };
    expectGains();

    // The next start shows it again.
    parameter.setParameter({});
    // Setting an empty quest clears what is in memory but must leave the kept copy alone, as
    // restoreBackup has nothing else to read from.
    EXPECT_TRUE(KeptQuestResult::exists());
    EXPECT_TRUE(parameter.restoreBackup());
    EXPECT_EQ(parameter.quest().questId, 101);
    expectGains();
}

// Each is told of in two lists, and has become one more in the second.
TEST_F(QuestResultTest, TheLastCountOfACharacterStays) {
    constexpr int kFirst = 81;
    const auto told = [](int id, int quantity) {
        return R"({"id":)" + std::to_string(id) + R"(,"character_id":2,"quantity":)" +
               std::to_string(quantity) + R"(,"last_got_at":"2026/01/01 00:00:00"})";
    };
    // Builds a list of two neighbours: the character shared with the list before, now with 2, and
    // the one shared with the list after, still with 1. Place 1 gives 81 with 2 and 82 with 1,
    // then place 2 gives 82 with 2 and 83 with 1.
    const auto pair = [&](int place, const std::string& before, const std::string& behind) {
        return "[" + before + told(kFirst + place - 1, 2) + behind + "," + before +
               told(kFirst + place, 1) + behind + "]";
    };
    // The lists of gifts wrap a character in an object of its own, while "user_characters" holds
    // it bare. That is why place 2 passes empty strings.
    const std::string gift = R"({"user_character":)";
    // The places follow the order in which the lists have to be applied, which isn't their order
    // in the text: there "user_characters" stands before "quest_drops". Whoever changes the
    // reading order of the reply makes an older count win here.
    answerFinish(kFewGains,
                 {{"area_clear_bonuses", pair(0, gift, "}")},
                  {"quest_drops", pair(1, gift, "}")},
                  {"user_characters", pair(2, "", "")},
                  {"bonus_drop_effects", R"({"quest_drops":)" + pair(3, gift, "}") + "}"},
                  {"quest_clear_bonuses", pair(4, gift, "}")}});
    ASSERT_EQ(finish(), ASYNC_RESULT_SUCCESS);
    // Checks 81 to 84, which stand in two lists. 80 and 85 are at the ends of the chain and are
    // told of once, so they say nothing about the order.
    for (int id = kFirst; id < kFirst + 4; ++id) {
        EXPECT_EQ(UserCharacterModel::getCharacterQuantity(id), 2) << id;
    }
    EXPECT_TRUE(UserCharacterNewModel::isNewCharacter(kFirst + 1)) << "dropped, and in the crew";
}

// He has played on before he saw it.
TEST_F(QuestResultTest, TurnsNothingBackWhenAKeptReplyIsRead) {
    answerFinish(kGains, {{"user_characters", R"([{"id":78,"character_id":2,"level":1},)"
                                              R"({"id":79,"character_id":2,"level":1}])"}});
    ASSERT_EQ(finish(), ASYNC_RESULT_SUCCESS);
    const auto find = [](uint64_t id) {
        return findRows<UserCharacterModel>(UserCharacterModel::ServerId == id).first();
    };
    // Stands for play after the reply: 78 has risen to level 9 and 79 is gone. The kept copy still
    // has both at level 1.
    UserCharacterModel::updateOrInsertFromJson(
        JsonTree(R"({"id":78,"character_id":2,"level":9,"quantity":1})"));
    CharacterDataManager::deleteHoldCharacters({79});
    // The kept copy has a clear_counter of 1 for this quest, so a 4 that survives shows that the
    // older count wasn't written over the newer one.
    UserQuestModel::save({1, 101}, JsonTree(R"({"id":1,"counter":5,"clear_counter":4})"));
    ASSERT_TRUE(parameter.restoreBackup());
    EXPECT_EQ(find(78)->level, 9);
    EXPECT_FALSE(find(79)) << "he was sold";
    EXPECT_EQ(findRows<UserQuestModel>(UserQuestModel::QuestId == 101).first()->clearCount, 4);
}

// Whose game ended in an ambush may play elsewhere before he comes to sea.
TEST_F(QuestResultTest, TheSeaTellsOfEachClearedAreaOnce) {
    answerFinish(R"("area_initial_clear":true,"extra_quest_id":90,)");
    ASSERT_EQ(finish(), ASYNC_RESULT_SUCCESS);
    // From here the battle to come is what the next start has to offer, so the kept result goes
    // away while the cleared area is still remembered for the sea.
    parameter.beginAmbush();
    EXPECT_FALSE(KeptQuestResult::exists()) << "the next start has the battle";
    FinishedQuest next = finishedQuest(2, 1);
    // The next quest gets 10 in place of 9, so that it counts as another quest and not as the same
    // one once more.
    ++next.userQuestId;
    parameter.setParameter(next);
    ASSERT_EQ(finish(), ASYNC_RESULT_SUCCESS);
    parameter.passAmbush();
    // The area cleared last is told first. Both replies had extra_quest_id 90, which must be gone
    // by now.
    for (const int area : {2, 1}) {
        parameter.comeToSea();
        EXPECT_TRUE(parameter.result().isAreaInitialClear);
        EXPECT_EQ(parameter.quest().areaId, area);
        EXPECT_EQ(parameter.result().extraQuestId, -1) << "he is ambushed once more";
        EXPECT_TRUE(KeptQuestResult::exists());
        // Ends the telling of this area. The next comeToSea then brings the other one, and after
        // both there is nothing left to load.
        parameter.settle();
    }
    parameter.comeToSea();
    EXPECT_FALSE(parameter.isLoaded());
}

// A reply is taken whole or not at all. Although the meat in kGains could be read from some of
// these texts, none of it may be stored, and no copy may be kept that would fail again at the next
// start.
TEST_F(QuestResultTest, TakesNothingFromABrokenReply) {
    const ExpectedErrors errors("FinishReply");
    std::string cut = finishText(kGains);
    cut.resize(cut.size() / 2);
    std::string without = finishText(kGains);
    // Both names are 8 characters long with their quotes. The text stays valid JSON and lacks just
    // the member that must be there.
    without.replace(without.find("\"friend\""), 8, "\"nobody\"");
    const std::pair<const char*, std::string> cases[] = {
        {"cut off", cut}, {"without the helper", without}, {"a list", "[]"}, {"empty", ""}};
    for (const auto& [name, body] : cases) {
        SCOPED_TRACE(name);
        server.answer("/quests/finish", {.body = body});
        EXPECT_EQ(finish(), ASYNC_RESULT_FAILURE);
        EXPECT_FALSE(parameter.isLoaded());
        EXPECT_EQ(meat(), 0);
        EXPECT_FALSE(KeptQuestResult::exists());
        // The next login asks what the quest has brought.
        EXPECT_FALSE(UserQuestModel::isClean());
        EXPECT_FALSE(UserCharacterModel::isClean());
    }
    // Unlike a broken reply, a 404 also marks the quest as expired, so callers can tell the two
    // failures apart.
    server.answer("/quests/finish", {.status = 404});
    EXPECT_EQ(finish(), ASYNC_RESULT_FAILURE);
    EXPECT_TRUE(parameter.isExpired());
}

TEST_F(QuestResultTest, LeadsThroughTheScreenByTaps) {
    answerFinish(kGains);
    show(new QuestResultScene);
    phone.run(2);
    look("questresult-money");
    // Waits for the text before it taps, because a tap that comes too early would hurry on the
    // step before and the picture would show the wrong one.
    const auto tapAt = [this](const std::string& text, const char* name) {
        EXPECT_TRUE(comesToShow(text, 0.5)) << text;
        look(name);
        phone.tap(160, 240);
    };
    tapAt("スタミナ肉を1つ手に入れました", "questresult-level");
    tapAt("初突破ボーナス！", "questresult-clear");
    phone.run(3);
    look("questresult-drops");
    phone.tap(160, 240);
    ASSERT_TRUE(comesToShow(helper_result::HELPED_PLAYER, 1));
    look("questresult-helper");

    // The player's first clear can't be played again at once, but he likes his helper.
    server.takeRequests();
    struct Next : Screen {
        explicit Next(ScreenEntries::CREATE_FROM) {}
    };
    ScreenEntries::home.leadTo<Next>();
    server.answer("/users/5/fellow_request", {.body = "{}"});
    // The offer holds a gift of an unknown type beside the money. It must still be shown, and it
    // has to be closed before the player can leave.
    server.answer(
        "/dpoint/goods/purchasable",
        {.body = R"({"goods":{"name":"レベルアップ記念","point":30,)"
                 R"("end_at":"2099/01/01 00:00:00","popup_message":"おめでとう！",)"
                 R"("popup_image_file_name":"common_jewel_large.png",)"
                 R"("gifts":[{"type":"GiftItem::Money","quantity":5000},{"type":"?"}]}})"});
    server.answer("/users/5/fellow_request", {});
    EXPECT_TRUE(tapText(phone, helper_result::EXIT_BUTTON));
    EXPECT_TRUE(comesToShow(shop::GO_TO_SHOP, 1));
    look("questresult-offer");
    EXPECT_TRUE(tapText(phone, common::CLOSE));
    EXPECT_TRUE(phone.runUntil([] { return !isShown(helper_result::EXIT_BUTTON); }, 30));
    // The requests up to the helper screen were taken out above, so this path can come only from
    // leaving it.
    EXPECT_THAT(server.takePaths(), testing::Contains("POST /users/5/fellow_request"));
}

TEST_F(QuestResultTest, CanBeLeftWhileNobodyKnowsOfAnOffer) {
    saveUser();
    showHelper();
    server.answer("/users/5/fellow_request", {.body = "{}"});
    // The question for an offer fails after the friend request went well. That must not hold the
    // player on this screen.
    server.answer("/dpoint/goods/purchasable", {.status = 500});
    EXPECT_TRUE(tapText(phone, helper_result::EXIT_BUTTON));
    EXPECT_TRUE(phone.runUntil([] { return !isShown(helper_result::EXIT_BUTTON); }, 20));
}

TEST_F(QuestResultTest, GoesOnAfterAHelperWhoHasGivenUpHisAccount) {
    showHelper();
    server.answer("/users/5/fellow_request", {.status = 404, .body = "{}"});
    // The first tap ends in a popup about the failed request and the screen stays. After OK the
    // second tap has to lead on, although the helper still can't be asked.
    ASSERT_TRUE(tapText(phone, helper_result::EXIT_BUTTON));
    ASSERT_TRUE(press(initialize::OK));
    ASSERT_TRUE(tapText(phone, helper_result::EXIT_BUTTON));
    EXPECT_TRUE(phone.runUntil([] { return !isShown(helper_result::EXIT_BUTTON); }, 20));
}

// The title would only ask again.
TEST_F(QuestResultTest, AnEarlierVictoryWaitsWhileThePlayerBuysOnTheWeb) {
    std::string request;
    std::mutex mutex;
    // Answers whatever it is asked with 409, and keeps the request so that its headers can be
    // checked afterwards.
    const ScriptedServer busy([&](ScriptedServer::Connection& connection) {
        const std::lock_guard lock(mutex);
        request = connection.read();
        connection.send("HTTP/1.1 409 X\r\nContent-Length: 2\r\n\r\n{}");
    });
    // The host is shared by the whole program. The old one is kept here and put back at the end,
    // or later tests would ask a server that is gone.
    const std::string host = std::exchange(KorvelCommon::m_host_app, busy.url(""));
    QuestRecoverModel battle;
    battle.data = battle.additionalData = battle.version = "earlier";
    battle.report = "{}";
    ASSERT_TRUE(battle.save(true));
    // Empty until the callback has come. An empty optional is not equal to false, so the check
    // below fails if nobody called back as well as if the victory counted.
    std::optional<bool> hasCounted;
    reportEarlierVictory(agent, [&](RZHttpAgent&, bool counts) { hasCounted = counts; });
    EXPECT_TRUE(phone.runUntil([this] { return overlay.popup.has_value(); }, 20));
    overlay.press(POPUP_BUTTON_ABORT);
    EXPECT_EQ(hasCounted, false);
    EXPECT_THAT(request, testing::HasSubstr("X-ALLOW-RESET-SESSION: 1"));
    // After the player gives up the report must still be stored, so that the victory can be sent
    // another time.
    EXPECT_EQ(QuestRecoverModel::load().report, "{}");
    KorvelCommon::m_host_app = host;
}

// Its event has ended with the maintenance, or may open again.
TEST_F(QuestResultTest, AnEarlierVictoryInAClosedEventAsksNothing) {
    QuestRecoverModel battle;
    battle.data = battle.additionalData = battle.version = "earlier";
    battle.report = "{}";
    ASSERT_TRUE(battle.save(true));
    server.answer("/quests/finish", {.status = 511});
    std::optional<bool> hasCounted;
    reportEarlierVictory(agent, [&](RZHttpAgent&, bool counts) { hasCounted = counts; });
    // Stops at a popup as well as at the callback. If a popup came first, hasCounted would still
    // be empty and the next check would fail without waiting out the time.
    EXPECT_TRUE(phone.runUntil([&] { return hasCounted || overlay.popup; }, 20));
    EXPECT_EQ(hasCounted, false);
    EXPECT_EQ(QuestRecoverModel::load().report, "{}");
}

TEST_F(QuestResultTest, TellsNothingOfThePlayerWhoseOwnCaptainHelped) {
    std::string text = finishText(kGains);
    // This text stands once in the reply, in the helper. With 1 in place of 5 the helper becomes
    // the player himself, and his bounty of 12000 must stay hidden.
    const std::string other = R"("user_id":5)";
    text.replace(text.find(other), other.size(), R"("user_id":1)");
    server.answer("/quests/finish", {.body = text});
    ASSERT_EQ(finish(), ASYNC_RESULT_SUCCESS);
    saveUser();
    show(new HelperResultScene(false));
    ASSERT_TRUE(comesToShow(common::HELPER_USERNAME));
    EXPECT_FALSE(isShown("12000"));
}

TEST_F(QuestResultTest, TellsWhereAVoyageGoesOn) {
    // Both areas are open, as their end lies far in the future. The text awaited below is the
    // discoveryText of 2001, the area that was just cleared.
    addRows<MstAreaModel>(
        "areaId, areaType, sortNo, enable, startAt, endAt, name, discoveryText, discoveryTextSub",
        "(2001, 'Area::Voyage', 1, 1, 0, 4000000000, '入り江', '海がひらけた', '帆をあげよう')"
        ",(2002, 'Area::Voyage', 2, 1, 0, 4000000000, '沖', '', '')");
    parameter.setParameter(finishedQuest(2001, 171));
    // For a voyage the first clear of the area is told inside "voyage" and not by the member at
    // the top.
    answerFinish(kFewGains, {{"voyage", R"({"area_initial_clear":true})"}});
    show(new QuestResultScene);
    // The answer is kept and checked at the end, so that the picture is taken even when the text
    // never came.
    const bool isTold = phone.runUntil(
        [this] {
            // The condition itself taps, so the player hurries on through the steps while the
            // phone runs.
            phone.tap(160, 240);
            return isShown("海がひらけた");
        },
        60);
    phone.run(3);
    look("questresult-next-area");
    EXPECT_TRUE(isTold);
}

// The season ended while he fought.
TEST_F(QuestResultTest, TellsWhichMissionsOfAVoyageWereMet) {
    // An end at 1 is long past, so the area is closed. The missions must be told all the same.
    addRows<MstAreaModel>("areaId, areaType, enable, startAt, endAt",
                          "(2001, 'Area::Voyage', 1, 0, 1)");
    // The reply gives 1 as the cleared level: the text of level 1 has to show and that of level 2
    // must not.
    addRows<MstVoyageQuestMissionLevelModel>("questId, level, constraintDescription",
                                             "(171, 1, '三人まで'), (171, 2, '剣士だけ')");
    // The reply names its rewards by serverId, so the 2 here belongs to the 2 in
    // voyage_quest_mission_reward_ids and not to a level.
    addRows<MstVoyageQuestMissionRewardModel>("serverId, questId, level, contentType, quantity",
                                              "(2, 171, 1, 'Jewel', 3)");
    parameter.setParameter(finishedQuest(2001, 171));
    answerFinish(kFewGains, {{"voyage", R"({"cleared_voyage_quest_mission_level":1,)"
                                        R"("voyage_quest_mission_reward_ids":[2]})"}});
    show(new QuestResultScene);
    EXPECT_TRUE(phone.runUntil(
        [this] {
            phone.tap(160, 240);
            return isShown("三人まで");
        },
        60));
    EXPECT_FALSE(isShown("剣士だけ"));
    phone.run(2);
    look("questresult-voyage-missions");
}

// Only what a fight itself leaves behind becomes plus points.
TEST_F(QuestResultTest, GivesTheCharactersOfVoyagesAndTrails) {
    addRows<MstAreaModel>("areaId, areaType, enable", "(2001, 'Area::Voyage', 1)");
    addRows<masterdb::MstCharacter>("serverId, name, groupId, maxLevel",
                                    "(7002, 'Candy', 100100, 1)");
    // Raised before use, so the voyage brings character 71 and the trail 72. With one id for both,
    // the row from the first round would satisfy the second.
    uint64_t id = 70;
    for (const auto& [area, member] :
         {std::pair(2001, "voyage"), {int{MstAreaModel::TRAIL_AREA_ID}, "trail"}}) {
        SCOPED_TRACE(member);
        parameter.setParameter(finishedQuest(area, 171));
        answerFinish("", {{member, R"({"user_characters":[{"id":)" + std::to_string(++id) +
                                       R"(,"character_id":7002,"plus_attack":2,"quantity":3}]})"}});
        EXPECT_EQ(finish(), ASYNC_RESULT_SUCCESS);
        EXPECT_TRUE(findRows<UserCharacterModel>(UserCharacterModel::ServerId == id).first());
        // The character comes with plus_attack 2 and quantity 3, yet nothing of it may go into the
        // stock.
        EXPECT_EQ(UserDataManager::getInstance().createUserData().getStockPlusAttack(), 0);
    }
}

// The gifts of an area wait for the map: no screen until then shows them.
TEST_F(QuestResultTest, HoldsBackWhatIsToldOfLater) {
    answerFinish(R"("available_money":300,"available_exp":80,"area_initial_clear":true,)",
                 {{"area_clear_bonuses", R"([{"dpoint/present":{"quantity":10}}])"}});
    show(new QuestResultScene);
    ASSERT_TRUE(phone.runUntil([this] { return parameter.isLoaded(); }, 20));
    phone.run(2);
    const auto shownJewels = [] {
        return RZScene<RZNormalScene>::current()
            ->getCommonMenu()
            ->getHeader()
            .getUserData()
            .getMagicStone();
    };
    // The reply has 25 jewels in all, with the 10 of the area gift already in them. Until the gift
    // is told the header shows 25 - 10 = 15.
    EXPECT_EQ(shownJewels(), 15);
    // Another screen builds its own header, which has to hold the gift back too.
    show(new Screen);
    phone.run(1);
    EXPECT_EQ(shownJewels(), 15);
    // Settling the result sets the gift free, and the header goes up to 25.
    parameter.settle();
    phone.run(1);
    EXPECT_EQ(shownJewels(), 25);
}

// In his lessons the steps of the way say how many there are.
TEST_F(QuestResultTest, CountsANewPlayersFirstJewelAsItComes) {
    constexpr int kResult = 86;
    TutorialProgress::set(kResult);
    answerFinish(R"("available_dpoint":1,"quest_initial_clear":true,)");
    auto* const scene = show(new QuestResultScene);
    const auto jewels = [scene] {
        return scene->getCommonMenu()->getHeader().getUserData().getMagicStone();
    };
    ASSERT_TRUE(phone.runUntil([this] { return parameter.isLoaded(); }, 20));
    // The total of 25 in the reply must not show through during the lessons: the header stays at 0
    // and goes to 1 while the steps are tapped through.
    EXPECT_EQ(jewels(), 0);
    EXPECT_TRUE(phone.runUntil(
        [&] {
            phone.tap(160, 200);
            return jewels() == 1;
        },
        20));
    phone.run(1);
    look("questresult-first-jewel");
}

TEST_F(QuestResultTest, TellsWhatTwoPlayersHaveEarned) {
    answerFinish(kFewGains,
                 {{"coop_quest_reward",
                   R"({"available_great_feast_stone":12,"great_feast_stone_luck_bonus":4,)"
                   R"("available_coop_medal":30,"total_luck":80,"has_money_bonus":true})"}});
    show(new QuestResultScene);
    ASSERT_TRUE(phone.runUntil([this] { return parameter.isLoaded(); }, 20));
    phone.run(8);
    look("questresult-coop");
    // The reply names no season, and 1 is what the result must then have.
    EXPECT_EQ(parameter.result().coopReward->seasonCode, 1);
}

// However many errands a quest has done, they come in one popup.
TEST_F(QuestResultTest, ListsTheGiftsOfErrands) {
    // Takes the place of a scene that shows popups: it hangs them on the screen and counts them.
    struct Queue : RewardPopupHelperListener {
        void addPopup(engine::Node* popup, std::optional<int>) override {
            screen->getBaseLayer()->addChild(popup);
            ++count;
        }
        void showPopupEnd() override {}
        void showCharacterDetail(uint64_t, std::function<void()>) override {}
        RZCommonMenu* getRZCommonMenu() override { return nullptr; }
        RZNormalScene* screen = nullptr;
        int count = 0;
    } queue;
    queue.screen = show(new Screen);
    QuestResult::FinishReply reply;
    // Two errands with one gift each. They have to make one popup that gives 2 as the number of
    // errands.
    reply.errandBonuses =
        takeGifts(Json("{'errand_bonuses':{'30':[{'dpoint/present':{'quantity':3}}],"
                       "'10':[{'dpoint/present':{'quantity':1}}]}}"));
    RewardPopupHelper popups;
    // The listener must be set before showNextPopup, since that is where the popup is handed over.
    popups.setListener(&queue);
    addQuestRewards(popups, reply);
    popups.showNextPopup();
    phone.run(4);
    look("questresult-errands");
    EXPECT_EQ(queue.count, 1);
    EXPECT_TRUE(comesToShow("達成したおねがい数：2"));
}

// One in which the best score counts, one with their sum, and one that has ended.
TEST_F(QuestResultTest, CountsInTheRankingsAmongFriends) {
    // Ranking 4 doesn't occur in the reply. The other three each take a different way through the
    // scene.
    addRows<MstFellowRankModel>("serverId, title, scoreCategory",
                                "(1, 'HIGHEST', 1), (2, 'SUM', 2), (3, 'ENDED', 1), (4, '-', 0)");
    addRows<MstFellowRankScoreModel>("serverId, fellowRankId, description, bonusRank, totalBounty",
                                     "(11, 1, 'FIRST', 1, '500'), (12, 1, 'SECOND', 2, '900')");
    // One standing of the player in a ranking. The reply gives two for each ranking, before and
    // after the quest, and a tier of -1 stands for none reached.
    const auto place = [](int ranking, int tier, int score) {
        return R"({"id":1,"user_id":1,"fellow_rank_id":)" + std::to_string(ranking) +
               R"(,"last_fellow_rank_score_id":)" + std::to_string(tier) + R"(,"score":)" +
               std::to_string(score) + R"(,"daily_scores":{"20261223":)" + std::to_string(score) +
               "}}";
    };
    // In ranking 1 the best score counts, so its data has the new score of 700 itself. In ranking
    // 2 it has what was added: 50 + 40 = 90. The bonus is filed under 12, the tier newly reached
    // in ranking 1. Ranking 3 has no standings and comes only as expired.
    answerFinish("",
                 {{"user_fellow_ranks", "[[" + place(1, 11, 400) + "," + place(1, 12, 700) + "],[" +
                                            place(2, -1, 50) + "," + place(2, -1, 90) + "]]"},
                  {"fellow_rank_data",
                   R"([{"id":1,"score":700},{"id":2,"score":40},{"id":3,"expired":true}])"},
                  {"fellow_rank_bonuses", R"({"12":[{"dpoint/present":{"quantity":5}}]})"}});
    EXPECT_EQ(finish(), ASYNC_RESULT_SUCCESS);
    ASSERT_TRUE(RankingResultScene::isNeeded());

    bool isOver = false;
    // The scene calls this when it is through and goes on to the screen it returns, so isOver
    // tells that all rankings have been shown.
    show(new RankingResultScene([&isOver] {
        isOver = true;
        return new Screen;
    }));
    // Gives up after 60 rounds, so a text that never comes fails the check instead of hanging the
    // test.
    const auto tapUntil = [&](const char* text) {
        for (int i = 0; i < 60 && !isShown(text); ++i) {
            phone.run(0.5);
            phone.tap(160, 30);
        }
        phone.run(1);
        return isShown(text);
    };
    phone.run(5);
    look("ranking-highest");
    EXPECT_TRUE(tapUntil("SECOND"));  // the reward, only with its ranking
    look("ranking-reward");
    EXPECT_TRUE(press(common::OK_STR));
    EXPECT_TRUE(tapUntil("SUM"));
    phone.run(5);
    look("ranking-sum");
    EXPECT_TRUE(tapUntil(ranking_result::RANKING_EXIPIRED_TITLE.get()));
    look("ranking-ended");
    EXPECT_TRUE(tapText(phone, common::OK_STR));
    EXPECT_TRUE(phone.runUntil([&] { return isOver; }, 10));
}

}  // namespace
