/*
 * Buys in the stores, trades characters for points and exchanges gacha coins, with an eye on
 * everything being paid for exactly once. The fixture gives 100 of each currency on the server and
 * synchronises, after which the tests compare the game's copy with the server's figures. Hasty
 * taps and lines that break halfway are played on purpose, since they are what could cause a
 * second payment. Before a purchase takePaths() empties the record of requests, so that afterwards
 * the payments can be counted.
 */
#include <gmock/gmock.h>

#include "data/character/CharacterDataManager.h"
#include "data/gacha/UserGashaCoinManager.h"
#include "data/shop/ItemExchangeManager.h"
#include "data/shop/PrizePurchase.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserItems.h"
#include "db/models/user/ShownFlags.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/shop/CharacterTradeScene.h"
#include "scenes/shop/CoinExchangeLayer.h"
#include "scenes/shop/ExchangeEntranceScene.h"
#include "scenes/shop/ExchangeStoreScene.h"
#include "tests/kit/Numbers.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"
#include "ui/tutorial/LessonTargets.h"

namespace {

constexpr int kMeat = 1012;

struct ExchangeStoreTest : BoxTest {
    // The helps are marked as seen, or they would lie over the stores and take the first taps. The
    // figures are set before synchronise(), which brings them into the game.
    ExchangeStoreTest() : BoxTest(Kinds::OfTheTryOut) {
        ShownFlags::updateShowedItemExchangeHelp(true);
        ShownFlags::updateShowedGashaCoinExchangeHelpFlag(true);
        ShownFlags::updateShowedSkillBookTipFlag(true);
        addCharacters(3);
        for (const char* const figure :
             {"current_exchange_point", "dpoint", "current_gacha_coin_red"}) {
            server.player()->figures[figure] = 100;
        }
        synchronise();
    }

    // A store may greet the player with messages. They are tapped away until the screen is no
    // longer busy, at most eight times, so that a screen which stays busy can't hold the test
    // forever.
    void openStore(const StoreLook& store) {
        show(new ExchangeStoreScene(store));
        phone.run(3);
        for (int i = 0; i < 8 && RZScene<RZNormalScene>::current()->isBusy(); ++i) {
            tap(160, 240);
        }
    }
    // The points that the game believes in, as opposed to the server's figure, with which the
    // tests compare them.
    static int64_t points() {
        return UserDataManager::getInstance().createUserData().getExchangePoint();
    }
    int meat() { return UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(kMeat); }
};

// The stores share the steps of a purchase but not the layout, so only the height of the first
// button differs from case to case.
struct StoreCase {
    const char* name;
    const StoreLook& store;
    float button;  // the height of the meat's
};

TEST_F(ExchangeStoreTest, sellsInEachStore) {
    const StoreCase cases[] = {
        {"items", StoreLook::ITEMS, 193},       {"jewels", StoreLook::JEWELS, 193},
        {"treasure", StoreLook::TREASURE, 169}, {"arena", StoreLook::ARENA, 169},
        {"raid", StoreLook::RAID, 170},         {"trail", StoreLook::TRAIL, 162}};
    for (const StoreCase& one : cases) {
        SCOPED_TRACE(one.name);
        openStore(one.store);
        lookTidy(std::string("store-") + one.name);
        const int before = meat();
        server.takePaths();
        // Whoever taps everything twice pays once.
        const auto tapInHaste = [&](const engine::Point& place) {
            tapTwice(place, one.button > 169 ? 0.25 : 0);
            phone.run(1);
        };
        tapInHaste({267, one.button});
        lookTidy(std::string("store-ask-") + one.name);
        ASSERT_TRUE(isShown("交換する"));
        tapInHaste(*placeOf("交換する"));
        lookTidy(std::string("store-confirm-") + one.name);
        ASSERT_TRUE(isShown("はい"));
        tapInHaste(*placeOf("はい"));
        EXPECT_TRUE(phone.runUntil([&] { return meat() > before; }, 20));
        // Leaves time for a second payment to reach the server before the requests are counted.
        phone.run(3);
        EXPECT_EQ(std::ranges::count_if(server.takePaths(),
                                        [](const std::string& path) {
                                            return path.find("/execute") != std::string::npos;
                                        }),
                  1);
        lookTidy(std::string("store-bought-") + one.name);
    }
}

TEST_F(ExchangeStoreTest, tradesCharactersInAndBuysOneWithThePoints) {
    addCharacter(61, R"({"quantity":3,"price":50})");
    addCharacter(62, R"({"price":50})");
    // Begins with no points, so whatever is there later comes from the trade.
    server.player()->figures["current_exchange_point"] = 0;
    synchronise();
    show(new ExchangeEntranceScene);
    phone.run(2);
    lookTidy("exchange-entrance");
    tap(256, 145, 2);
    lookTidy("exchange-trade");
    tap(45, 318, 2);
    lookTidy("exchange-trade-pick");
    tap(42, 275, 0.5);
    tap(100, 275);
    lookTidy("exchange-trade-quantity");
    // One of the three is chosen already, and two more taps take them all.
    for (int one = 0; one < 2; ++one) {
        tap(277, 254, 0.5);
    }
    tap("選択する");
    EXPECT_TRUE(comesToShow("85"));  // 45 with the bonus, and two times 20
    tap("決定", 1.5);
    lookTidy("exchange-trade-chosen");
    tap(160, 160);
    lookTidy("exchange-trade-confirm");
    ASSERT_TRUE(tapText(phone, "はい"));
    ASSERT_TRUE(phone.runUntil([this] { return points() > 0; }, 20));
    phone.run(3);
    lookTidy("exchange-traded");
    EXPECT_EQ(points(), server.player()->figure("current_exchange_point"));

    // The line is cut while the prize is paid for: it was sold once, and the store knows.
    server.answer("/prize_exchange/1/execute.json",
                  {.connection = GameServer::Answer::Connection::BreaksHalfway});
    // The price is taken on the server, but its answer never arrives.
    openStore(StoreLook::ITEMS);
    tap(267, 288);
    lookTidy("exchange-ask-character");
    tap("交換する");
    server.takePaths();
    tap("はい", 4);
    look("exchange-line-cut");
    tap("ＯＫ", 3);
    look("exchange-after-cut");
    // The game may ask how things stand, but it must not send the payment again.
    EXPECT_EQ(std::ranges::count(server.takePaths(), "POST /prize_exchange/1/execute.json"), 1);
    // Of the 85 points 25 are left on both sides, so the game has learned of the payment although
    // the answer was lost.
    EXPECT_EQ(points(), 25);
    EXPECT_EQ(server.player()->figure("current_exchange_point"), 25);
    EXPECT_TRUE(CharacterDataManager::isHoldCharacter(8));
    EXPECT_EQ(ItemExchangeManager::getInstance().getExchangedItemRemainCount(1), 4);
}

TEST_F(ExchangeStoreTest, showsThePointsOfATradeWhoseAnswerWasLost) {
    // The character has to be synchronised before CharacterBox can find it by the id that the
    // server gave.
    const int64_t id = addCharacter(62, R"({"price":50})");
    synchronise();
    CharacterTrade trade;
    ASSERT_TRUE(trade.selection.add(CharacterBox::find(static_cast<uint64_t>(id)), 1));
    show(new CharacterTradeScene(trade));
    phone.run(2);
    // Only the answer to the sale is lost. Later requests are answered as usual, so the game can
    // fetch the new state.
    server.answer("/user_characters/sell/",
                  {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    tap(160, 160);
    tap("はい", 4);
    tap("ＯＫ", 3);
    const int64_t now = server.player()->figure("current_exchange_point");
    // He had 100 points, so more than that proves that the server did carry out the trade.
    EXPECT_GT(now, 100);
    EXPECT_TRUE(findNumber(*RZScene<RZNormalScene>::current(), std::to_string(now)));
}

TEST_F(ExchangeStoreTest, promisesWhatTheServerGivesForAListedCharacter) {
    // The rate applies to listed characters: 100 points become 50, 100 or 150. Only a rate above 1
    // counts as raised, so 0.5 changes the points without the mark.
    const struct {
        float rate;
        int64_t points;
        bool isRaised;
    } cases[] = {{0.5f, 50, false}, {1, 100, false}, {1.5f, 150, true}};
    for (const auto& [rate, points, isRaised] : cases) {
        SCOPED_TRACE(rate);
        CharacterTrade trade;
        trade.raised = {3};
        trade.rate = rate;
        CharacterDataLite character;
        character.characterId = 3;
        character.exchangePoint = 100;
        EXPECT_EQ(trade.getPointsOfOne(character), points);
        EXPECT_EQ(trade.isRaised(character), isRaised);
        // A character that isn't listed keeps its 100 points whatever the rate is.
        character.characterId = 4;
        EXPECT_EQ(trade.getPointsOfOne(character), 100);
    }
}

TEST_F(ExchangeStoreTest, countsTheRaidsItemsOnce) {
    const auto held = [] {
        return UserDataManager::getInstance().createUserData().getVinclaStaminaRecoveryItemNum();
    };
    MstPrizeExchangeModel prize;
    prize.serverId = 77;
    prize.contentType = "item_vincla_battle_stamina_recover";
    prize.quantity = 2;
    // Without a total, with one, and at the most that can be held.
    const struct {
        int before;
        const char* total;
        int after;
    } cases[] = {{5, "", 11},
                 {5, R"("current_item_vincla_battle_stamina_recover_quantity":11,)", 11},
                 {998, "", 999}};
    for (const auto& [before, total, after] : cases) {
        // Sets the number anew for each case, as the purchase before has changed it.
        UserCurrencies::saveVinclaStaminaRecoveryItem(before);
        server.answer("/prize_exchange/77/execute.json",
                      {.body = std::string(R"({"prizes":[],"current_user":{)") + total +
                               R"("id":1,"max_character_total":100}})"});
        EXPECT_EQ(runToEnd([&](const AsyncCallback& done) {
                      buyPrize(agent, ExchangeStore::ITEMS, prize, 3, withoutAnswer(done));
                  }),
                  ASYNC_RESULT_SUCCESS);
        EXPECT_EQ(held(), after) << total;
    }
}

TEST_F(ExchangeStoreTest, sellsForTheCoinsOfGachas) {
    auto& coins = UserGashaCoinManager::getInstance();
    // The number of coins has to be fetched first, as the manager is asked for it at the end.
    ASSERT_EQ(
        runToEnd([&](const AsyncCallback& done) { coins.syncUserGashaCoinData(agent, done); }),
        ASYNC_RESULT_SUCCESS);
    Screen* bar = show(new Screen);
    CoinExchangeLayer::open(
        *bar, [] { return nullptr; }, [] {});
    phone.run(2);
    lookTidy("coins");
    // Looks for the list anew each time, so that the check after the purchase holds even if the
    // layer has built another one by then.
    const auto getView = [bar] {
        return LessonTargets::findBelow<lussetApp::ui::WNListView>(*bar)->getScrollView();
    };
    EXPECT_FLOAT_EQ(getView()->getScrollPerY(), 1) << "it begins at the top";
    tap(67, 223);
    lookTidy("coins-ask");
    // Scrolled to the middle while the question is open, so that a list which jumps back to the
    // top after the purchase is noticed.
    getView()->setScrollPerY(0.5f);
    ASSERT_TRUE(tapText(phone, "交換する"));
    EXPECT_TRUE(phone.runUntil([] { return CharacterDataManager::isHoldCharacter(12); }, 20));
    phone.run(2);
    lookTidy("coins-bought");
    EXPECT_FLOAT_EQ(getView()->getScrollPerY(), 0.5f) << "and stays where it was";
    // The price of 20 coins was taken once from the 100, in the game and on the server.
    EXPECT_EQ(coins.getGashaCoinQuantity(MstPrizeExchangeModel::GASHA_COIN_TYPE_RED), 80);
    EXPECT_EQ(server.player()->figure("current_gacha_coin_red"), 80);
}

}  // namespace
