/*
 * Checks the ways to recover stamina, with gems or with meat, against the test server. A gem
 * recovery takes two requests: a confirm, then an execute that carries the transaction_id and
 * pays. The tests follow both through success, refusal and lost connections, and compare the
 * callback's result, the requests sent and the figures of player and server. The meat tests build
 * on the same fixture and add the master rows that tell which items are meat and how much each one
 * heals.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/tutorial/TutorialProgress.h"
#include "data/user/Goods.h"
#include "data/user/StaminaRecovery.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserStaminaChecker.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using testing::ElementsAre;

struct StaminaRecoveryTest : NewPlayer {
    StaminaRecoveryTest() { TutorialProgress::set(TutorialProgress::kAllDone); }

    UserDataManager& manager = UserDataManager::getInstance();
};

TEST_F(StaminaRecoveryTest, paysOnceItIsConfirmed) {
    server.setUserValue("map_game_stamina", 1);
    server.setUserValue("stamina", 10);
    const auto forQuests = [this](const AsyncCallback& done) {
        StaminaRecovery::staminaRecoveryWhenUseMagicStone(agent, done);
    };
    const auto forMap = [this](const AsyncCallback& done) {
        // This id is 9223372036854775808, one more than a signed 64-bit number can hold, so it
        // must stay unsigned all the way into the query and the body checked below.
        StaminaRecovery::mapgameStaminaRecoveryWhenUseMagicStone(agent, 1ULL << 63, done);
    };
    EXPECT_EQ(run(forQuests), ASYNC_RESULT_SUCCESS);
    // One gem of the 5 is spent and brings 50 stamina, from 10 to 60.
    EXPECT_EQ(manager.createUserData().getCurrentStamina(), 60);
    EXPECT_EQ(manager.createUserData().getMagicStone(), 4);
    EXPECT_THAT(server.takePaths(),
                ElementsAre("GET /stamina_recoveries/confirm", "POST /stamina_recoveries/execute"));
    EXPECT_EQ(run(forMap), ASYNC_RESULT_SUCCESS);
    const auto requests = server.takeRequests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].path,
              "/map_game_stamina_recoveries/confirm?user_map_game_id=9223372036854775808");
    EXPECT_EQ(requests[1].body, R"({"transaction_id":2,"user_map_game_id":9223372036854775808})");

    // Without a transaction_id there is nothing to execute, so the recovery has to fail after the
    // confirm, before anything is paid.
    server.answer("/stamina_recoveries/confirm", {200, "{}"});
    EXPECT_EQ(run(forQuests), ASYNC_RESULT_FAILURE);
    EXPECT_THAT(server.takePaths(), ElementsAre("GET /stamina_recoveries/confirm"));
}

TEST_F(StaminaRecoveryTest, tellsRefusalsApart) {
    const auto forQuests = [this](const AsyncCallback& done) {
        StaminaRecovery::staminaRecoveryWhenUseMagicStone(agent, done);
    };
    const auto forMap = [this](const AsyncCallback& done) {
        StaminaRecovery::mapgameStaminaRecoveryWhenUseMagicStoneForExpedition(agent, 7, done);
    };
    const auto forRaid = [this](const AsyncCallback& done) {
        StaminaRecovery::vinclaStaminaRecovery(agent, done);
    };
    struct Case {
        std::function<void(const AsyncCallback&)> request;
        const char* path;
        int status;
        int code;
        int result;
    };
    // Expected where the request ends at the title screen and none of the ASYNC_RESULT values
    // comes back.
    constexpr int kTitle = -1;
    // The meaning of a refusal depends on the step, the status and the code together. For the map,
    // 128 with status 400 says that the event has ended, but with 404 at the confirm it is a plain
    // failure, as it is for quests. At the execute, quests go to the title on 404, while the raid
    // fails.
    const Case cases[] = {
        {forQuests, "/stamina_recoveries/confirm", 450, 0, ASYNC_RESULT_IMPORTANT_NEWS},
        {forQuests, "/stamina_recoveries/confirm", 400, 128, ASYNC_RESULT_FAILURE},
        {forQuests, "/stamina_recoveries/execute", 400, 0, kTitle},
        {forQuests, "/stamina_recoveries/execute", 404, 0, kTitle},
        {forMap, "/map_game_stamina_recoveries/confirm", 450, 0, ASYNC_RESULT_IMPORTANT_NEWS},
        {forMap, "/map_game_stamina_recoveries/confirm", 400, 128, ASYNC_RESULT_EVENT_ENDED},
        {forMap, "/map_game_stamina_recoveries/confirm", 404, 128, ASYNC_RESULT_FAILURE},
        {forMap, "/map_game_stamina_recoveries/execute", 400, 128, ASYNC_RESULT_EVENT_ENDED},
        {forMap, "/map_game_stamina_recoveries/execute", 400, 1, kTitle},
        {forMap, "/map_game_stamina_recoveries/execute", 404, 139, ASYNC_RESULT_FAILURE},
        {forMap, "/map_game_stamina_recoveries/execute", 404, 1, kTitle},
        {forRaid, "/vincla_battle_stamina_recoveries/confirm", 450, 0, ASYNC_RESULT_IMPORTANT_NEWS},
        {forRaid, "/vincla_battle_stamina_recoveries/execute", 404, 0, ASYNC_RESULT_FAILURE},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.path) + " " + std::to_string(c.status) + " " +
                     std::to_string(c.code));
        const std::string body = R"({"error":{"code":)" + std::to_string(c.code) + "}}";
        // The last value limits the refusal to one answer. A confirm refused in one case must work
        // again in a later one, or its execute would never be reached.
        server.answer(c.path, {c.status, body, GameServer::Answer::Connection::Whole, {}, 1});
        agent.setCommunicationLayer(&overlay);
        // A case that ended at the title leaves this set, which would hide a layer still shown in
        // the next case.
        overlay.isAtTitle = false;
        EXPECT_EQ(runToEnd(c.request), c.result);
        EXPECT_FALSE(overlay.isCommunicating && !overlay.isAtTitle);
    }
    // None of the refusals cost a gem.
    EXPECT_EQ(server.userValue("dpoint"), 5);
}

TEST_F(StaminaRecoveryTest, checksWhatRecoveryCanReach) {
    manager.saveUserJSON(JsonTree(R"({"id":1,"max_stamina":20,"stamina":9})"));
    // The checker goes by the 9 saved above, so 9 passes and 10 doesn't, although the maximum is
    // 20.
    const UserStaminaChecker checker;
    EXPECT_TRUE(checker.check(9));
    EXPECT_FALSE(checker.check(10));
}

struct UserItemsTest : StaminaRecoveryTest {
    UserItemsTest() {
        addRows<MstLimitBreakItemModel>(
            "uniqueId, itemType, optionsJson",
            R"((1012, 'Item::StaminaRecoverMeat', '{"coefficient":0.5}'),)"
            R"((1013, 'Item::StaminaRecoverMeat', '{"coefficient":1}'))");
    }

    // As a member it is built before the constructor body runs, so the databases are there when
    // addRows needs them.
    MasterDatabases master;
};

TEST_F(UserItemsTest, countsMeatAndOtherItems) {
    const auto synchronise = [this](const AsyncCallback& done) {
        manager.syncUserStaminaRecoveryMeatItems(agent, done);
    };
    const auto eat = [this](const AsyncCallback& done) {
        manager.executeUseUserStaminaRecoveryMeatItem(agent, {{1013, 0}, {1012, 1}}, done);
    };
    server.setUserValue("stamina", 10);
    EXPECT_EQ(run(synchronise), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(manager.getUserStaminaRecoveryMeatItemByRate(0.5F), 3);
    server.takeRequests();
    EXPECT_EQ(run(eat), ASYNC_RESULT_SUCCESS);
    // The items go out in order of their id, whatever order the caller used, and a quantity of 0
    // is sent as well.
    EXPECT_EQ(server.takeRequests().at(0).body,
              R"({"items":[{"item_id":1012,"quantity":1},{"item_id":1013,"quantity":0}]})");
    // The coefficient of 0.5 heals half of the 50 that a gem brings, so 10 becomes 35. More is
    // allowed, as stamina also grows with time.
    EXPECT_GE(manager.createUserData().getCurrentStamina(), 35);

    // Eaten, but the answer to the player's own second try is lost.
    const std::string path = "/stamina_recoveries/execute_by_meat";
    server.answer(path, {.status = 503, .times = 1});
    // No result comes yet: the request waits for the player to press retry.
    EXPECT_EQ(run(eat), -1);
    server.answer(path, {.connection = GameServer::Answer::Connection::BreaksAtOnce, .times = 1});
    overlay.press(POPUP_BUTTON_RETRY);
    EXPECT_TRUE(phone.runUntil([this] { return !overlay.isCommunicating; }, 20));
    // Of 3 pieces one was eaten before and one now. The repeated request must not take another,
    // which would leave 0.
    EXPECT_EQ(manager.getUserStaminaRecoveryMeatItem(1012), 1);

    server.answer("/user_items",
                  {200, R"({"user_items":[{"item_id":1013,"quantity":1},{"item_id":1013,)"
                        R"("quantity":9998},{"item_id":12011,"quantity":4}]})"});
    EXPECT_EQ(run(synchronise), ASYNC_RESULT_SUCCESS);
    // The new list replaces the old one, so 1012, which it doesn't name, falls to 0. 12011 has no
    // meat row in the master data and counts only as an ordinary item.
    EXPECT_EQ(manager.getUserStaminaRecoveryMeatItem(1012), 0);
    EXPECT_EQ(manager.getUserStaminaRecoveryMeatItem(12011), 0);
    EXPECT_EQ(manager.getUserItemQuantity(12011), 4);
    Goods::add("item_stamina_recover_meat", 1013, 5);
    // The rows hold 1 and 9998, so 5 more would make 10004, but the count stops at 9999.
    EXPECT_EQ(manager.getUserStaminaRecoveryMeatItemByRate(1), 9999);
    EXPECT_EQ(manager.getUserStaminaRecoveryMeatItemByRate(0.25F), 0);
}

}  // namespace
