/*
 * Checks the choice of a meal as a plain function first, then drives the meat and jewel popups by
 * taps against a server that can lose, garble or refuse an answer. The fixture gives the saved
 * user and the server the same stamina, opens a popup over a screen and collects what its
 * callbacks report in one list. After an exchange the tests compare the server's values with the
 * header or the local item store, so a piece spent twice or a stale display shows up. Rows of a
 * table share one fixture, so what they use up carries over unless it is put back.
 */
#include <gmock/gmock.h>

#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "phone/Screen.h"
#include "sample/server/Player.h"
#include "tests/kit/TestPhone.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/stamina/StaminaRecoverMagicStoneLayer.h"
#include "ui/stamina/StaminaRecoveryPopupLayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Lost = GameServer::Answer::Connection;

// The meal must reach what is missing without a needless piece. With 20 missing, four dishes of 5
// do it exactly. With a single 5 in stock, a 50 has to join, and since 50 alone covers 20 the 5 is
// dropped again. For 70, 50 alone is too little, so the 40 stays beside it. If everything together
// gives only 25 of 100, all of it is taken.
TEST(StaminaMeal, coversWhatIsMissingWithLittle) {
    const struct {
        const char* name;
        // A dish is its effect, then how many are owned.
        std::vector<StaminaDish> dishes;
        int missing;
        // One count for each dish, in the order of the dishes.
        std::vector<int> meal;
    } cases[] = {
        {"small ones first", {{50, 9}, {20, 9}, {5, 9}}, 20, {0, 0, 4}},
        {"a large one makes the small one needless", {{50, 9}, {5, 1}}, 20, {1, 0}},
        {"a small one stays beside a large one", {{50, 9}, {40, 1}}, 70, {1, 1}},
        {"all there is", {{5, 1}, {10, 2}}, 100, {1, 2}},
        {"nothing missing", {{5, 3}}, 0, {0}},
        {"meat without effect", {{0, 3}, {5, 3}}, 5, {0, 1}},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(chooseStaminaMeal(row.dishes, row.missing), row.meal) << row.name;
    }
}

class StaminaPopupsTest : public FrameTest {
protected:
    StaminaPopupsTest() {
        addRows<MstLimitBreakItemModel>(
            "uniqueId, itemType, name, thumbnailImageFileName, optionsJson",
            R"((1012, 'Item::StaminaRecoverMeat', '小さな肉', 'item_icon_1.png', '{"coefficient":0.2}'),)"
            R"((1013, 'Item::StaminaRecoverMeat', '骨付き肉', 'item_icon_1.png', '{"coefficient":0.5}'),)"
            R"((1014, 'Item::StaminaRecoverMeat', 'とても大きな海獣の骨付き肉', 'item_icon_1.png', '{"coefficient":1}'))");
        server.setUserValue("stamina", 10);
        server.setUserValue("dpoint", 5);
        server.setUserValue("stamina_recovered_at_sec", static_cast<double>(Clock::wallSeconds()));
        // Fatal assertions can't be used in a constructor, so a failed sync is only recorded here
        // and the test goes on.
        EXPECT_EQ(run([this](const AsyncCallback& done) {
                      manager.syncUserStaminaRecoveryMeatItems(agent, done);
                  }),
                  ASYNC_RESULT_SUCCESS);
        saveUser({{"stamina", 10}});
        m_screen = show(new Screen());
        // Drops the requests made during the setup, so that a test which expects none sees just
        // its own.
        server.takeRequests();
    }

    // The half second lets the popup come in before a test taps on it.
    void open(engine::Node* popup) {
        m_screen->getCommonMenu()->addLayerAboveHeaderMenu(popup);
        phone.run(0.5);
    }
    // Each way out leaves its own word, so a wrong callback, or a second one, fails the comparison
    // of the whole list.
    void openMeat(int needed) {
        open(StaminaRecoveryPopupLayer::create(
            StaminaRecoveryPlan::forQuests(needed),
            {.recovered = [this] { outcomes.emplace_back("recovered"); },
             .cancelled = [this] { outcomes.emplace_back("cancelled"); },
             .useJewel = [this] { outcomes.emplace_back("jewel"); }}));
    }
    void openJewel() {
        open(StaminaRecoverMagicStoneLayer::create(
            *m_screen, {.recovered = [this] { outcomes.emplace_back("recovered"); },
                        .cancelled = [this] { outcomes.emplace_back("cancelled"); }}));
    }
    // Reads the header instead of the stored user, so it also tells whether the display was
    // refreshed.
    int shownStamina() {
        return m_screen->getCommonMenu()->getHeader().getUserData().getCurrentStamina();
    }

    UserDataManager& manager = UserDataManager::getInstance();
    Screen* m_screen;
    std::vector<std::string> outcomes;
};

// The rows run on the same stock: 2 pieces are left after the first and 1 after the second,
// although its answer was lost once the server had acted. The failures with 500 and 400 leave that
// 1 untouched and end as cancelled.
TEST_F(StaminaPopupsTest, eatsMeatOnceAlsoWhenTheReplyIsLost) {
    const char* const path = "/stamina_recoveries/execute_by_meat";
    const struct {
        const char* name;
        GameServer::Answer answer;
        int meat;
        const char* outcome;
    } cases[] = {
        {"all well", {}, 2, "recovered"},
        {"lost on its way back", {.connection = Lost::BreaksAtOnce, .times = 1}, 1, "recovered"},
        {"never taken", {.status = 500, .times = 1}, 1, "cancelled"},
        {"refused", {.status = 400, .body = "{}", .times = 1}, 1, "cancelled"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        server.answer(path, row.answer);
        openMeat(15);
        look("meat");
        ASSERT_TRUE(press("はい"));
        // Waits at most 60 seconds of phone time, confirming messages as they appear, so a popup
        // that never reports fails the test instead of hanging it.
        for (int i = 0; i < 600 && outcomes.empty(); ++i) {
            phone.run(0.1);
            tapText(phone, "ＯＫ");
        }
        EXPECT_THAT(outcomes, ElementsAre(row.outcome));
        EXPECT_EQ(server.player()->itemCount(1012), row.meat);
        EXPECT_EQ(manager.getUserStaminaRecoveryMeatItem(1012), row.meat);
        EXPECT_EQ(shownStamina(), server.userValue("stamina"));
        // An outcome left over would end the next row's waiting loop at once. The stamina goes
        // back to 10 on both sides so that each row starts with the same need.
        outcomes.clear();
        saveUser({{"stamina", 10}});
        server.setUserValue("stamina", 10);
    }
}

// The server refuses a meal that leads beyond it.
TEST_F(StaminaPopupsTest, plansNoMoreRightsToRunThanThereCanBe) {
    // Nine of each kind against five taps at each height: the stock can't be what stops the plan.
    for (const int64_t kind : {1012, 1013, 1014}) {
        manager.addUserStaminaRecoveryMeatItem(kind, 9);
    }
    open(StaminaRecoveryPopupLayer::create(StaminaRecoveryPlan::forRun(), {}));
    for (int i = 0; i < 5; ++i) {
        for (const float y : {187, 264, 342}) {
            tap(279, y, 0.1);
        }
    }
    look("meat-for-a-run");
    EXPECT_TRUE(isShown("３"));
}

TEST_F(StaminaPopupsTest, spendsOneJewelAlsoWhenTheReplyIsLost) {
    server.answer("/stamina_recoveries/execute", {.connection = Lost::BreaksAtOnce, .times = 1});
    openJewel();
    look("jewel");
    ASSERT_TRUE(press("はい"));
    // The first answer is lost after the server took the jewel. The retry must not take another,
    // so 5 becomes 4 and not 3.
    ASSERT_TRUE(press("リトライ"));
    ASSERT_TRUE(comesToShow("スタミナを回復しました"));
    look("recovered");
    EXPECT_EQ(server.userValue("dpoint"), 4);
    EXPECT_EQ(manager.createUserData().getMagicStone(), 4);
    EXPECT_EQ(shownStamina(), 60);
    // The outcome is checked after the message has been left with the back key.
    goBack(0.5);
    EXPECT_THAT(outcomes, ElementsAre("recovered"));
}

TEST_F(StaminaPopupsTest, asksForNoSecondJewelAfterAnAnswerThatCanNotBeRead) {
    UserModel::setLastSyncTimestamp(1);
    server.answer("/stamina_recoveries/execute", {.connection = Lost::Garbles, .times = 1});
    openJewel();
    // Unlike after a broken connection, no retry is pressed here: the popup has to arrive at the
    // success message by itself, with one jewel gone.
    ASSERT_TRUE(press("はい"));
    ASSERT_TRUE(comesToShow("スタミナを回復しました"));
    EXPECT_EQ(server.userValue("dpoint"), 4);
    EXPECT_EQ(shownStamina(), 60);
}

TEST_F(StaminaPopupsTest, leadsToTheShopWithoutAJewel) {
    // Only the saved user is emptied while the server keeps its 5, so the popup must decide from
    // the saved value, without a request.
    saveUser({{"dpoint", 0}});
    openJewel();
    look("no-jewel");
    EXPECT_TRUE(comesToShow("vaziショップへ移動します。"));
    EXPECT_THAT(server.takePaths(), IsEmpty());
}

}  // namespace
