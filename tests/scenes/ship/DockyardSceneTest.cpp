/*
 * Raises and modifies ships in the dockyard, also when the game ends halfway, the server fails or
 * a new day begins. A raise or a modification that has begun outlives its scene: exists() tells of
 * it, and a dockyard that is opened later takes it up again. The server's player and the game's
 * own rows are separate, so the tests write to the server first and then copy the change into the
 * rows. The checks look at both sides, because a step may have been paid for on the server before
 * the game has shown it.
 */
#include "scenes/ship/DockyardScene.h"

#include <gmock/gmock.h>

#include "data/ship/ShipModification.h"
#include "db/models/Rows.h"
#include "db/models/user/ShownFlags.h"
#include "db/models/user/UserShipModel.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "phone/Screen.h"
#include "sample/server/Player.h"
#include "tests/kit/BootWatch.h"
#include "tests/kit/ShownPictures.h"
#include "tests/kit/TestPhone.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"
#include "ui/ship/ShipSelectLayer.h"

namespace {

struct DockyardSceneTest : FrameTest {
    // The level is changed before the ships are copied, so that the server and the game begin with
    // the same ship at level 1.
    DockyardSceneTest() {
        addSampleRows();
        server.player()->ships[0]["level"] = 1;
        for (const auto& ship : server.player()->ships) {
            UserShipModel::updateOrInsertFromJson(JsonTree(ship.dump()));
        }
        UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
        ShownFlags::updateIsShowDockyardHelp();
        ShipRaise::forget();
        ShipModification::forget();
    }
    // What has begun would outlive the test and greet the next one with its film or its results.
    ~DockyardSceneTest() override {
        ShipRaise::forget();
        ShipModification::forget();
    }
    // The wealth has to be on both sides: the server takes the price from its own figures, and the
    // scene offers what the game's copy allows.
    void makeRich() {
        server.player()->gain("current_money", 50'000'000);
        server.player()->gain("current_item_ship_enhance_quantity", 500);
        UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
    }
    DockyardScene* open() {
        DockyardScene* scene = show(new DockyardScene);
        phone.run(2);
        return scene;
    }
    // A ship that isn't there has level 0, which none of the waits takes for a result.
    static int levelOf(uint64_t id) {
        return findRows<UserShipModel>(UserShipModel::UniqueId == id)
            .first(&UserShipModel::level, 0);
    }

    // The name board's button.
    static constexpr engine::Point kButton{265, 81};
};

TEST_F(DockyardSceneTest, raisesAShipByTwoLevelsAndShowsItOnce) {
    open();
    lookTidy("dockyard");
    // Of 30 parts one level costs 3. With the second level it is 9 in all, so the second one costs
    // 6, and 21 are left after the raise.
    tap(kButton);
    EXPECT_TRUE(comesToShow("3/30"));
    tap(245, 274, 0.5);  // one more
    EXPECT_TRUE(comesToShow("9/30"));
    look("dockyard-raise");
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(phone.runUntil([] { return levelOf(1) == 3; }, 20));

    // The game ends during the film. The next start offers to go on.
    phone.run(1);
    look("dockyard-film");
    EXPECT_EQ(server.player()->figure("current_item_ship_enhance_quantity"), 21);
    ASSERT_TRUE(ShipRaise::exists());
    // Ends the game as if it were closed during the film. The level is already raised and paid
    // for, but ShipRaise still holds what has to be shown.
    engine::Director::instance().reset();
    open();
    ASSERT_TRUE(comesToShow("体力が15%増える。", 2));
    look("dockyard-raised");
    // Once the result is on the screen the raise is forgotten, so a further start wouldn't show it
    // again.
    EXPECT_FALSE(ShipRaise::exists());
    tap(160, 300, 2);
    look("dockyard-after");
    EXPECT_TRUE(comesToShow("造船所"));
    // The second start only shows the result: 21 parts as before, so nothing was paid twice.
    EXPECT_EQ(server.player()->figure("current_item_ship_enhance_quantity"), 21);
}

TEST_F(DockyardSceneTest, showsTheLevelsThatARaiseHasAdded) {
    // Begins one level higher than the fixture, on the server and in the row alike, so that one
    // more level leads to 3.
    server.player()->ships[0]["level"] = 2;
    UserShipModel::updateOrInsertFromJson(JsonTree(server.player()->ships[0].dump()));
    makeRich();
    open();
    tap(kButton);
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(phone.runUntil([] { return levelOf(1) == 3; }, 20));
    ASSERT_TRUE(phone.runUntil([] { return !ShipRaise::exists(); }, 20));
    EXPECT_EQ(countPictures("dockyard_convert_icon_on.png"), 2) << "the third lights up";
}

TEST_F(DockyardSceneTest, leadsOnAfterARaiseThatFailsAtOnce) {
    makeRich();
    DockyardScene* scene = open();
    // One empty answer makes the raise fail right after the question, before its film has begun.
    server.answer("/ships/confirm", {.body = "{}", .times = 1});
    tap(kButton);
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(press("諦める"));
    look("dockyard-failed");
    // The common menu has to be back after the failure, with a visible header and the footer at
    // its normal height, or the player couldn't leave.
    EXPECT_TRUE(scene->getCommonMenu()->getHeader().isVisible());
    EXPECT_EQ(scene->getCommonMenu()->getFooter().getPosition().y, 0);
}

// What the server can't answer now waits.
TEST_F(DockyardSceneTest, staysOpenWhileTheServerAnswersBadly) {
    makeRich();
    server.answer("/ships/enhance", {.status = 500});
    // The request fails, but the raise is kept, as nobody knows yet what became of it.
    EXPECT_NE(runToEnd([this](const AsyncCallback& done) {
                  ShipRaise::start(1, 2, 1, agent, withoutAnswer(done));
              }),
              ASYNC_RESULT_SUCCESS);
    ASSERT_TRUE(ShipRaise::exists());
    server.answer("/user_info/free_ship_mod", {.status = 500});
    DockyardScene* scene = open();
    // The opening asks about two things in turn, and each question is given up in the same way.
    // The pause between them lets the first one vanish, so that the second tap doesn't hit its
    // button again.
    const auto givesUp = [this] { return tapText(phone, rzresource::common::ABORT); };
    ASSERT_TRUE(phone.runUntil(givesUp, 20)) << "the question for a free modification";
    phone.run(1);
    ASSERT_TRUE(phone.runUntil(givesUp, 20)) << "the raise";
    EXPECT_TRUE(phone.runUntil([scene] { return !scene->isBusy(); }, 20));
    // Giving up only puts the raise off: it is still there for the next visit.
    EXPECT_TRUE(ShipRaise::exists());
}

// Results of before, which were paid for, leave the free one.
TEST_F(DockyardSceneTest, keepsAFreeModificationForTheNextOne) {
    makeRich();
    // Pays for a modification without choosing a result, so the dockyard opens with results that
    // wait.
    ASSERT_EQ(runToEnd([](const AsyncCallback& done) {
                  ShipModification::start(2, false, RZHttpAgent::getInstance(),
                                          withoutAnswer(done));
              }),
              ASYNC_RESULT_SUCCESS);
    server.answer("/user_info/free_ship_mod", {.body = R"({"available":true})"});
    open();
    // The price of the next modification is shown as 0 beside the coins that the player has, which
    // is how the free one can be told from a paid one.
    const std::string free =
        "0/" + std::to_string(UserDataManager::getInstance().createUserData().getCoin());
    ASSERT_TRUE(comesToShow(free, 2));
    look("dockyard-results-free-next");
    tap(160, 74);
    // The result of the tap is left unchecked, because the question comes only when good results
    // would be lost.
    tapText(phone, "はい");  // some of them are good
    const auto isFreeOne = [](const GameServer::Request& request) {
        return request.path.ends_with("/ships/modify") &&
               request.body.find(R"("free":true)") != std::string::npos;
    };
    // takeRequests() empties the record, so each round looks at the new requests only, and the
    // wait ends with the first one that asks for a free modification.
    EXPECT_TRUE(
        phone.runUntil([&] { return std::ranges::any_of(server.takeRequests(), isFreeOne); }, 20));
}

TEST_F(DockyardSceneTest, startsTheDayBeforeAModificationThatMayBeFreeAgain) {
    makeRich();
    // Has to exist before the day changes, so that it notices the new start of the game.
    const BootWatch boot;
    open();
    tap(39, 357);
    tap(kButton);
    constexpr int64_t kDay = 24 * 3600;
    // The clock is moved in microseconds: 86,400 seconds times a million.
    Clock::advance(kDay * 1'000'000);
    phone.tap(160, 130);
    EXPECT_TRUE(phone.runUntil([&boot] { return boot.hasBegun(); }, 5));
    // The tap on the modification must lead to the new start and nothing else: nothing may have
    // been begun or paid for with what was known yesterday.
    EXPECT_FALSE(ShipModification::exists());
}

TEST_F(DockyardSceneTest, modifiesAShipByTheResultThatIsChosen) {
    open();
    tap(39, 357);  // the newest one
    look("dockyard-modifiable");
    tap(kButton);
    look("dockyard-menu");
    phone.tap(160, 130);
    // The results exist from the server's answer until one of them is chosen, so the two waits
    // mark the beginning and the end of the modification.
    ASSERT_TRUE(phone.runUntil([] { return ShipModification::exists(); }, 20));
    phone.run(5);
    look("dockyard-results");
    tap(160, 329);
    look("dockyard-choice");
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(phone.runUntil([] { return !ShipModification::exists(); }, 20));
    phone.run(1);
    look("dockyard-modified");
    // The chosen result has to arrive in the game's own row of ship 2, not only on the screen.
    EXPECT_GT(findRows<UserShipModel>(UserShipModel::UniqueId == 2).first()->attackRank, 0);
}

}  // namespace
