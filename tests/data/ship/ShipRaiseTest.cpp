/*
 * Checks that raising and modifying a ship survive lost replies without being paid twice. Both
 * store what they have begun, so the same request can be sent again, and the server answers a
 * repeated one without carrying it out anew. The tests break a reply on its way, try again, and
 * then compare the phone's rows and figures with the server's. The stored state stays until it is
 * finished or forgotten, so the fixture clears it before and after each test.
 */
#include "data/ship/ShipRaise.h"

#include "data/ship/ShipModification.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "db/models/user/UserShipModel.h"
#include "framework/json/JsonText.h"
#include "sample/server/Player.h"
#include "tests/kit/Json.h"
#include "tests/kit/NewPlayer.h"

namespace {

// A player who is at the stand-in server, too, with a ship of level 1 and one that can be modified.
struct DockyardTest : NewPlayer {
    // Server and phone must start from the same ships and figures, so the server's are changed
    // first and then copied to the phone.
    DockyardTest() {
        server.player()->ships[0]["level"] = 1;
        for (const auto& ship : server.player()->ships) {
            UserShipModel::updateOrInsertFromJson(JsonTree(ship.dump()));
        }
        UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
        ShipRaise::forget();
        ShipModification::forget();
    }
    ~DockyardTest() override {
        ShipRaise::forget();
        ShipModification::forget();
    }

    // Both send their requests in turn; these tell how the last one ended.
    int raise(int levels) {
        // The target level is reckoned from the phone's own row. After a lost reply that row is
        // unchanged, so a second call asks for the same target again.
        return runToEnd([levels](const AsyncCallback& done) {
            ShipRaise::start(kSmall, levelOf(kSmall) + levels, levels, RZHttpAgent::getInstance(),
                             withoutAnswer(done));
        });
    }
    // Leaves the modification in open, where the next call overwrites it.
    int modify(bool isFree) {
        return runToEnd([this, isFree](const AsyncCallback& done) {
            ShipModification::start(kLarge, isFree, RZHttpAgent::getInstance(),
                                    [this, done](RZHttpAgent& agent, ASYNC_RESULT result,
                                                 const ShipModification& modification) {
                                        open = modification;
                                        done(agent, result);
                                    });
        });
    }
    static int levelOf(uint64_t id) {
        return findRows<UserShipModel>(UserShipModel::UniqueId == id)
            .first(&UserShipModel::level, 0);
    }
    // Taking the paths empties the server's list, so this counts only what came since the last
    // call.
    int64_t paid(const char* path) {
        return std::ranges::count(server.takePaths(), std::string("POST ") + path);
    }
    int64_t partsThere() { return server.player()->figure("current_item_ship_enhance_quantity"); }

    // The server carries it out, and the phone hears nothing of it.
    const TestServer::Answer kLost{.connection = TestServer::Answer::Connection::BreaksHalfway};
    static constexpr uint64_t kSmall = 1;
    static constexpr uint64_t kLarge = 2;
    ShipModification open;
};

TEST_F(DockyardTest, RaisesAShipOnceThoughTheReplyIsLost) {
    const int64_t parts = partsThere();
    server.answer("/ships/enhance", kLost);
    EXPECT_NE(raise(2), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(levelOf(kSmall), 1);
    ASSERT_TRUE(ShipRaise::exists());
    // An empty answer lets the server reply by itself again.
    server.answer("/ships/enhance", {});

    // The callback below reports success in any case, to end the wait; what was found out is in
    // state.
    SessionState state = SessionState::Unknown;
    EXPECT_EQ(runToEnd([&state](const AsyncCallback& done) {
                  ShipRaise::finish(RZHttpAgent::getInstance(),
                                    [&state, done](RZHttpAgent& agent, SessionState found) {
                                        state = found;
                                        done(agent, ASYNC_RESULT_SUCCESS);
                                    });
              }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(state, SessionState::Exists);
    EXPECT_EQ(levelOf(kSmall), 3);
    // From level 1 to 2 costs 3 parts and from 2 to 3 costs 6. They are gone once, though the
    // request was sent twice.
    EXPECT_EQ(partsThere(), parts - 3 - 6);
    EXPECT_EQ(UserCurrencies::getNormalShipPartsNum(), partsThere());
    EXPECT_EQ(ShipRaise::load()->levels, 2) << "the player hasn't seen it yet";
}

// The server repeats its first answer, with what he had then.
TEST_F(DockyardTest, ShowsTheCoinsOfNowAfterAPaymentOfYesterday) {
    struct Case {
        const char* path;
        std::function<int()> pay;
    };
    const Case cases[] = {{"/ships/enhance", [this] { return raise(1); }},
                          {"/ships/modify", [this] { return modify(true); }}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.path);
        server.answer(c.path, kLost);
        EXPECT_NE(c.pay(), ASYNC_RESULT_SUCCESS);
        server.answer(c.path, {});
        // The balance changes between the payment and its repetition. The repeated answer still
        // has the old one, and the phone must not show that.
        server.setUserValue("current_money", server.userValue("current_money") + 1000);
        EXPECT_EQ(c.pay(), ASYNC_RESULT_SUCCESS);
        EXPECT_EQ(UserDataManager::getInstance().createUserData().getCoin(),
                  server.userValue("current_money"));
        // A raise that went through stays stored until it is forgotten.
        ShipRaise::forget();
    }
}

TEST_F(DockyardTest, ForgetsOnlyWhatTheServerDoesntKnow) {
    // A 500 leaves open whether the raise was carried out, so it stays stored and can be asked
    // about. A 404 settles that the server has no such raise, and only then is it dropped.
    server.answer("/ships/enhance", {.status = 500});
    EXPECT_NE(raise(1), ASYNC_RESULT_SUCCESS);
    EXPECT_TRUE(ShipRaise::exists());
    // It is asked about again when the game starts the next time.
    server.answer("/ships/enhance", {.status = 404});
    runToEnd([](const AsyncCallback& done) {
        ShipRaise::finish(RZHttpAgent::getInstance(), [done](RZHttpAgent& agent, SessionState) {
            done(agent, ASYNC_RESULT_SUCCESS);
        });
    });
    EXPECT_FALSE(ShipRaise::exists());
}

TEST_F(DockyardTest, ModifiesAShipByTheChosenResult) {
    ASSERT_EQ(modify(true), ASYNC_RESULT_SUCCESS);
    ASSERT_EQ(open.results.size(), 5u);
    // A copy, as the next call to modify replaces open.
    const auto first = open.results;
    // The next press goes on with the open one.
    ASSERT_EQ(modify(false), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(open.results.front().getLowestRank(), first.front().getLowestRank());
    // Two presses, one request: the second shows the stored results, although it isn't a free one.
    EXPECT_EQ(paid("/ships/modify"), 1);

    server.answer("/ships/select_mod_buff", kLost);
    const auto choose = [](const AsyncCallback& done) {
        ShipModification::choose(2, RZHttpAgent::getInstance(), done);
    };
    // The server has made the choice, but the phone doesn't know. finishChoice sends it again and
    // then clears the stored modification.
    EXPECT_NE(runToEnd(choose), ASYNC_RESULT_SUCCESS);
    server.answer("/ships/select_mod_buff", {});
    EXPECT_EQ(runToEnd([](const AsyncCallback& done) {
                  ShipModification::finishChoice(RZHttpAgent::getInstance(), done);
              }),
              ASYNC_RESULT_SUCCESS);
    EXPECT_FALSE(ShipModification::exists());
    const auto ship = findRows<UserShipModel>(UserShipModel::UniqueId == kLarge).first();
    // The choice counts from 0, so 2 is the third result, and its rank must now be in the ship's
    // row.
    EXPECT_EQ(ship->attackRank, first[2].status[ShipData::STATUS_ATTACK].rank);
}

}  // namespace
