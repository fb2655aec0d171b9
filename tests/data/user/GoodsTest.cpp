/*
 * Checks how goods named by the server are counted for the player, whether they come through
 * Goods::add, creditAsset, a prize store or a raid's box. Goods::kindOf turns each name into a
 * kind, and GoodsTest::count then reads what the player holds of it. The common concern is
 * counting twice: a reply may carry a figure that already includes the goods it brings, and then
 * the amount must not be added again. The cases of a loop share one player, so what one step adds
 * is still there in the next.
 */
#include "data/user/Goods.h"

#include "data/errand/BonusResults.h"
#include "data/shop/PrizePurchase.h"
#include "data/user/HeldTickets.h"
#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "scenes/raid/BoxRequests.h"
#include "tests/kit/Json.h"
#include "tests/kit/NewPlayer.h"

namespace {

constexpr int kItem = 7;

struct GoodsTest : NewPlayer {
    // Takes a kind as Goods::kindOf gives it, not the server's name. The player is read anew on
    // each call, so changes made between two calls show up. A kind without a branch here gives -1,
    // which can't be mistaken for an empty holding of 0.
    static int64_t count(const std::string& kind) {
        const UserModel user = UserModel::getSelf();
        return kind == "Money"           ? user.currentMoney.value()
               : kind == "Jewel"         ? user.dpoint.value()
               : kind == "QuestKey"      ? user.adventureKey.value()
               : kind == "CoopMedal"     ? user.coopMedalQuantity.value()
               : kind == "ShipEnhance"   ? user.shipParts.value()
               : kind == "PiratesTicket" ? HeldTickets::arenaTickets().count()
               : kind == "TrailTicket"   ? HeldTickets::trailTickets().count()
               : kind == "LimitBreak"
                   ? UserLimitBreakItemManager::getInstance().getLimitBreakItemQuantity(kItem)
               : kind == "LuckDrop" ? UserDataManager::getInstance().getUserItemQuantity(kItem)
                                    : -1;
    }
};

TEST_F(GoodsTest, GoByManyNames) {
    // Prefix and spelling don't matter: GiftItem::ItemQuestKey and item_quest_key both come down
    // to QuestKey. Some kinds have further names, such as dpoint for Jewel, and a prefix with
    // nothing behind it gives an empty kind.
    const std::pair<const char*, std::vector<const char*>> cases[] = {
        {"QuestKey", {"Item::QuestKey", "GiftItem::ItemQuestKey", "item_quest_key"}},
        {"Money", {"GiftItem::Money", "gift_item_money", "money"}},
        {"Jewel", {"Jewel", "GiftItem::Jewel", "jewel", "dpoint"}},
        {"CoopMedal", {"GiftItem::CoopMedal", "Item::CoopMedal", "item_coop_medal", "coop_medal"}},
        {"Character", {"GiftItem::Character", "CHARACTERS", "user_character"}},
        {"GreatFeastStoneSpring",
         {"Item::GreatFeastStone::Spring", "item_great_feast_stone_spring"}},
        {"", {"", "gift_item"}},
    };
    for (const auto& [kind, names] : cases) {
        for (const char* name : names) {
            EXPECT_EQ(Goods::kindOf(name), kind) << name;
        }
    }
}

// What is counted in the player's figures isn't added to them again.
TEST_F(GoodsTest, CountOnce) {
    // Ship parts stop at a limit kept with the player, so it must leave room for what is added
    // below.
    UserDataManager::getInstance().saveUserJSON(Json("{'max_item_ship_enhance_quantity':99}"));
    const struct {
        const char* name;
        int besideFigures;
    } cases[] = {{"GiftItem::Money", 0},   {"Jewel", 0},
                 {"Item::QuestKey", 0},    {"item_coop_medal", 0},
                 {"Item::ShipEnhance", 0}, {"Item::LimitBreak", 2},
                 {"Item::LuckDrop", 2},    {"Item::PiratesTicket", 2}};
    for (const auto& [name, besideFigures] : cases) {
        SCOPED_TRACE(name);
        const std::string kind = Goods::kindOf(name);
        const int64_t before = count(kind);
        // Without the last argument, money, jewels, keys, medals and ship parts are taken to be in
        // the figures already: money stays at 0, while pirates' tickets go from 0 to 2. With false
        // the amount is added for each kind listed, giving 2 and 4. A negative amount then changes
        // nothing.
        Goods::add(name, kItem, 2);
        EXPECT_EQ(count(kind), before + besideFigures);
        Goods::add(name, kItem, 2, false);
        EXPECT_EQ(count(kind), before + besideFigures + 2);
        Goods::add(name, kItem, -1, false);
        EXPECT_EQ(count(kind), before + besideFigures + 2);
    }
}

// The same as a gift of the inbox and in "bonus_results".
TEST_F(GoodsTest, TakeTheTotalOfAReplyOrElseTheAmount) {
    const struct {
        const char* name;
        int64_t byAmount;
    } cases[] = {{"money", 0},
                 {"dpoint", 0},
                 {"coop_medal", 2},
                 {"item_pirates_ticket", 2},
                 {"item_trail_ticket", 2}};
    for (const auto& [name, byAmount] : cases) {
        SCOPED_TRACE(name);
        const std::string kind = Goods::kindOf(name);
        creditAsset(name, Json("{'quantity':2}"));
        EXPECT_EQ(count(kind), byAmount);
        // A total replaces the holding instead of adding to it: coop_medal goes from 2 to 50, not
        // to 52.
        creditAsset(name, Json("{'quantity':2,'total':50}"));
        EXPECT_EQ(count(kind), 50);
    }
}

TEST_F(GoodsTest, StopAtTheMost) {
    UserDataManager::getInstance().setUserItemQuantity(kItem, 99'998);
    // 99'998 leaves room for 1 below the limit of 99'999, so 1 of the 5 added next is kept.
    EXPECT_EQ(Goods::getRoom("item_luck_drop", kItem), 1);
    Goods::add("item_luck_drop", kItem, 5);
    EXPECT_EQ(count("LuckDrop"), 99'999);
    // More than that, as the server told it.
    UserDataManager::getInstance().setUserItemQuantity(kItem, 100'005);
    // A holding above the limit takes nothing more, but it isn't cut down to 99'999 either.
    Goods::add("item_luck_drop", kItem, 5);
    EXPECT_EQ(count("LuckDrop"), 100'005);
}

// A store for tickets needn't tell the player's figures.
TEST_F(GoodsTest, AreBoughtForTickets) {
    MstPrizeExchangeModel prize;
    prize.serverId = 77;
    prize.quantity = 2;
    const struct {
        const char* type;
        const char* told;
        int64_t held;
    } cases[] = {{"item_coop_medal", "", 6},
                 {"item_quest_key", "", 6},
                 {"gift_item_money", "", 6},
                 {"gift_item_money", ",'current_user':{'current_money':900}", 900},
                 {"item_trail_ticket", ",'current_trail_ticket':40", 40}};
    // Buying a prize of 2 three times makes 6, which is added when the reply doesn't tell the
    // holding. A figure in the reply wins: money stands at 6 from the case before and becomes 900,
    // not 906.
    for (const auto& [type, told, held] : cases) {
        SCOPED_TRACE(type);
        prize.contentType = type;
        std::string reply = std::string("{'prizes':[]") + told + "}";
        std::ranges::replace(reply, '\'', '"');
        server.answer("/prize_exchange/77/execute.json", {.body = reply});
        EXPECT_EQ(runToEnd([&](const AsyncCallback& done) {
                      buyPrize(agent, ExchangeStore::TRAIL, prize, 3, withoutAnswer(done));
                  }),
                  ASYNC_RESULT_SUCCESS);
        EXPECT_EQ(count(Goods::kindOf(type)), held);
    }
}

// There the figures are stored before the prizes.
TEST_F(GoodsTest, AreDrawnFromARaidsBox) {
    BoxState state;
    state.gacha.serverId = 3;
    state.box.emplace();
    BoxState::Content& content = state.contents.emplace_back();
    // The reply to the draw names its contents by id alone, so this must match its content_ids for
    // the kind and quantity to be found.
    content.serverId = 5;
    content.contentType = "Jewel";
    content.quantity = 2;
    server.answer("/vincla_gachas/3/confirm", {.body = R"({"transaction_id":1})"});
    // The first draw adds the 2 jewels of the content. The second tells a dpoint of 30 that
    // already includes them, so 32 would mean they were counted twice.
    for (const auto& [told, held] : {std::pair("", 2), {R"(,"current_user":{"dpoint":30})", 30}}) {
        server.answer("/vincla_gachas/3/execute",
                      {.body = std::string(R"({"content_ids":[5],"bonuses":[])") + told + "}"});
        EXPECT_EQ(runToEnd([&](const AsyncCallback& done) {
                      BoxRequests::draw(state, 1, agent, withoutAnswer(done));
                  }),
                  ASYNC_RESULT_SUCCESS);
        EXPECT_EQ(count("Jewel"), held) << told;
    }
}

}  // namespace
