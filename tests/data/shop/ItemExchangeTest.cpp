/*
 * Checks the item exchange with rows written into the master tables and with JSON as a server
 * reply would hold it: which item is featured as time passes, what is left to exchange or to use,
 * and when a sale counts as news. The managers are singletons and the clock is static, so what one
 * test sets outlasts it, and a test puts the rows and replies it needs in place before it asks.
 */
#include <gtest/gtest.h>

#include "data/shop/ExchangeStore.h"
#include "data/shop/ItemExchangeManager.h"
#include "data/user/UserEffectPencilItemManager.h"
#include "data/world/DonGameDataManager.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "litesql/DataSource.h"
#include "tests/kit/Json.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/NewPlayer.h"

namespace {

using lussetBase::util::LTDateTime;

struct ItemExchangeTest : NewPlayer {
    // The featured item's test moves the clock by up to a month, so it goes back to noon for
    // whoever comes next.
    ~ItemExchangeTest() override { Clock::hold(kNoonInJapan * 1'000'000); }

    const MasterDatabases masters;
    ItemExchangeManager& exchange = ItemExchangeManager::getInstance();
};

TEST_F(ItemExchangeTest, FeaturesOtherItemsInTheMorningAndAfterNoon) {
    // The last row has the same day number and the same half of the day on both sides, so a
    // comparison that left out the month would keep the old item.
    const struct {
        const char* name;
        LTDateTime before;
        LTDateTime now;
        bool isNew;
    } cases[] = {
        {"over the night's end", {2026, 5, 3, 3, 30, 0}, {2026, 5, 3, 4, 10, 0}, true},
        {"over noon", {2026, 5, 3, 11, 59, 0}, {2026, 5, 3, 12, 0, 0}, true},
        {"the same afternoon", {2026, 5, 3, 12, 0, 0}, {2026, 5, 3, 23, 59, 0}, false},
        {"the next morning", {2026, 5, 3, 13, 0, 0}, {2026, 5, 4, 9, 0, 0}, true},
        {"a month later", {2026, 5, 3, 13, 0, 0}, {2026, 6, 3, 14, 0, 0}, true},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.name);
        // Leaves a single recommended row that runs at every time in the table, so a fresh choice
        // can only be this id.
        const auto offer = [&](int id) {
            litesql::deleteFrom<MstPrizeExchangeInformationModel>();
            addRows<MstPrizeExchangeInformationModel>(
                "prizeExchangeId, highlyRecommended, startAt, endAt",
                "(" + std::to_string(id) + ", 1, 0, 4000000000)");
        };
        // The clock counts in microseconds and the login in seconds; both have to start from the
        // same moment.
        Clock::hold(row.before.timeStamp() * 1'000'000);
        Login::logout();
        Login::setServerTime(row.before.timeStamp());
        offer(1);
        exchange.setFeaturedItemIfNeeded();
        EXPECT_EQ(exchange.getFeaturedItem()->prizeExchangeId, 1);
        // Row 1 is gone before the time moves. Where 1 is still expected below, the earlier choice
        // was kept and not read again.
        offer(2);
        Clock::advance((row.now.timeStamp() - row.before.timeStamp()) * 1'000'000);
        exchange.setFeaturedItemIfNeeded();
        EXPECT_EQ(exchange.getRecommendedItemId(), row.isNew ? 2 : 1);
    }
}

TEST_F(ItemExchangeTest, KnowsWhatIsLeftForThePlayer) {
    // Of the two entries for 3 the later one wins, a missing count reads as -1, and the entry
    // without an id disturbs neither.
    exchange.setExchangedItemRemainCount(
        Json("[{'prize_exchange_id':3,'remain_count':2},{'prize_exchange_id':4},"
             "{'remain_count':5},{'prize_exchange_id':3,'remain_count':1}]"));
    EXPECT_EQ(exchange.getExchangedItemRemainCount(3), 1);
    EXPECT_EQ(exchange.getExchangedItemRemainCount(4), -1);

    auto& pencils = UserEffectPencilItemManager::getInstance();
    pencils.updateEffectPencilItems(
        Json("[{'item_id':5,'quantity':998},{'quantity':3},{'item_id':6,'quantity':5000}]"));
    // 998 + 3 would be 1001, but adding stops at 999. The 5000 that came in an update stays as it
    // was sent.
    pencils.addEffectPencilItems(5, 3);
    EXPECT_EQ(pencils.getEffectPencilItemQuantity(5), 999);
    EXPECT_EQ(pencils.getEffectPencilItemQuantity(6), 5000);

    auto& game = DonGameDataManager::getInstance();
    game.saveBonuses(JsonTree(R"({"don":12,"dpoint":{"quantity":4}})"));
    EXPECT_EQ(game.don + game.pointQuantity + game.pointTotal, 16);
    // A reply that isn't JSON sets the 12 from before back to 0.
    game.saveBonuses(JsonTree("<html>"));
    EXPECT_EQ(game.don, 0);
}

TEST_F(ItemExchangeTest, ASaleIsNewsUntilThePlayerHasSeenIt) {
    using Sale = MstPrizeExchangeConstraintModel;
    const int64_t now = Login::getServerTime();
    for (const ExchangeStore* const store : {&ExchangeStore::TREASURE, &ExchangeStore::ARENA,
                                             &ExchangeStore::RAID, &ExchangeStore::TRAIL}) {
        const std::string type = *store->types.begin();
        SCOPED_TRACE(type);
        litesql::deleteFrom<Sale>();
        // Both sales are still running when the second is added, so that one is news only because
        // it starts later than the start noted for the first.
        for (const int64_t start : {now - 10, now - 5}) {
            addRows<Sale>("storeType, startAt, endAt", "('" + type + "', " + std::to_string(start) +
                                                           ", " + std::to_string(now + 5) + ")");
            EXPECT_TRUE(store->hasNews());
            store->noteSeen(store->getLastStart());
            EXPECT_FALSE(store->hasNews());
        }
    }
    litesql::deleteFrom<Sale>();
    EXPECT_FALSE(ExchangeStore::ARENA.hasNews()) << "nothing new has come with the last one's end";
}

}  // namespace
