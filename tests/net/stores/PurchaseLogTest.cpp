/*
 * Follows purchase records through the log, from the start of a purchase to its removal, and
 * checks that paid ones survive older tables, damage, full disks and a busy file. A record gets
 * its id from add(), is changed through save() and found by its state. Damage is dealt with inside
 * the ordinary calls: they build a successor from the rows that can still be read. A log that is
 * merely locked makes them fail and stays as it is.
 */
#include "net/stores/PurchaseLog.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "framework/core/SafeFile.h"
#include "framework/database/HMDatabase.h"
#include "tests/kit/DeviceStorage.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/FileSizeLimit.h"

namespace {

using namespace dal::payment;

// The apostrophe, the percent sign and the characters beyond ASCII would come back changed if a
// value were pasted into a statement or taken for a format. The state keeps its default, which
// findStarted() matches and findUnfinished() doesn't.
const PurchaseRecord kPurchase{.transactionId = "t1",
                               .productId = "gem's 100%",
                               .pointId = 7,
                               .price = 120.5,
                               .priceText = "¥120",
                               .displayPrice = "120円",
                               .currency = "JPY"};

struct PurchaseLogTest : testing::Test {
    std::string path() const { return device.path("files/Documents/btra"); }
    // Creates the file if there is none, so a test can lay down a table before the log is first
    // used. The connection closes on return. A failed ASSERT leaves only this function, and the
    // test goes on.
    void run(const char* statement) const {
        hmdb::HMDatabase database(path(), hmdb::HMDatabase::READ_WRITE | hmdb::HMDatabase::CREATE);
        ASSERT_TRUE(database.open());
        ASSERT_TRUE(database.executeFormattedQuery(nullptr, statement));
    }

    DeviceStorage device;
};

TEST_F(PurchaseLogTest, followsAPurchaseFromItsStartToItsEnd) {
    const int64_t older = PurchaseLog::add(kPurchase);
    PurchaseRecord purchase = kPurchase;
    purchase.id = PurchaseLog::add(kPurchase);
    ASSERT_GT(purchase.id, older);
    EXPECT_TRUE(PurchaseLog::findUnfinished()->empty());
    // Two started records share this product, and the newer one comes first. Once it is removed,
    // the older takes its place.
    EXPECT_EQ(PurchaseLog::findStarted(kPurchase.productId)->front().id, purchase.id);
    EXPECT_TRUE(PurchaseLog::findStarted("other")->empty());

    purchase.state = RecordState::Purchased;
    purchase.receipt = "{\"a\":'%s'}";
    ASSERT_TRUE(PurchaseLog::save(purchase));
    const auto unfinished = PurchaseLog::findUnfinished();
    ASSERT_EQ(unfinished->size(), 1u);
    EXPECT_EQ(unfinished->front().transactionId, "t1");
    EXPECT_EQ(unfinished->front().productId, kPurchase.productId);
    EXPECT_EQ(unfinished->front().price, 120.5);
    EXPECT_EQ(unfinished->front().receipt, purchase.receipt);
    EXPECT_FALSE(unfinished->front().signature);

    EXPECT_TRUE(PurchaseLog::remove(purchase.id));
    EXPECT_TRUE(PurchaseLog::findUnfinished()->empty());
    EXPECT_EQ(PurchaseLog::findStarted(kPurchase.productId)->front().id, older);
}

TEST_F(PurchaseLogTest, addsTheColumnsThatAnOlderLogLacks) {
    run("CREATE TABLE transactions (id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL, transaction_id "
        "INTEGER NOT NULL, product_id TEXT NOT NULL, point_id INTEGER NOT NULL, price REAL NOT "
        "NULL, currency_unit TEXT NOT NULL, state INTEGER NOT NULL, receipt TEXT, signature TEXT, "
        "create_at DATETIME NOT NULL, update_at DATETIME);");
    // The old column holds numbers where the record has a text. 55 becomes "55", while 0 becomes
    // "-1".
    run("INSERT INTO transactions VALUES (1, 55, 'p', 1, 1, 'JPY', 2, null, null, 1, null), "
        "(2, 0, 'p', 1, 1, 'JPY', 2, null, null, 1, null);");
    const auto old = PurchaseLog::findUnfinished().value();
    ASSERT_EQ(old.size(), 2u);
    EXPECT_EQ(old[0].transactionId, "55");
    EXPECT_FALSE(old[0].receipt);
    EXPECT_EQ(old[1].transactionId, "-1");
}

TEST_F(PurchaseLogTest, keepsADamagedLogUnderAnotherName) {
    const ExpectedErrors errors("PurchaseLog");
    const std::string damaged(4096, 'x');
    ASSERT_TRUE(writeFileSafely(path(), damaged));
    EXPECT_GT(PurchaseLog::add(kPurchase), 0);
    EXPECT_EQ(readFile(path() + ".replaced-1"), damaged);
}

TEST_F(PurchaseLogTest, savesWhatADamagedTableStillTells) {
    const ExpectedErrors errors("PurchaseLog");
    PurchaseRecord purchase = kPurchase;
    purchase.state = RecordState::Purchased;
    std::vector<int64_t> ids;
    for (int i = 0; i < 12; ++i) {
        // Each receipt is a little over 1000 characters, so a page of 4096 bytes holds about three
        // rows, and one spoiled page costs only a few of the twelve.
        purchase.receipt = "receipt " + std::to_string(i) + std::string(1000, '!');
        ids.push_back(PurchaseLog::add(purchase));
    }
    // The page of a row in the middle.
    std::string log = readFile(path());
    // Dividing and multiplying rounds down to the start of the page: a find at 9000 gives 2 * 4096
    // = 8192. The start is overwritten because the page's header lies there.
    const size_t damaged = log.find("receipt 6!") / 4096 * 4096;
    log.replace(damaged, 64, std::string(64, 'x'));
    ASSERT_TRUE(writeFileSafely(path(), log));

    purchase.id = ids.back();
    purchase.state = RecordState::Consumed;
    // The change is saved although the log is damaged, and it has to be in the successor as well,
    // in its latest state.
    EXPECT_TRUE(PurchaseLog::save(purchase));
    const auto saved = PurchaseLog::findUnfinished();
    ASSERT_TRUE(saved);
    EXPECT_GE(saved->size(), 6u);
    EXPECT_EQ(saved->front().id, ids.front());
    EXPECT_EQ(saved->back().id, ids.back());
    EXPECT_EQ(saved->back().state, RecordState::Consumed);
    // The successor must go on counting after the old ids, or a new purchase could take the id of
    // an earlier one.
    EXPECT_GT(PurchaseLog::add(kPurchase), ids.back());
}

TEST_F(PurchaseLogTest, keepsADamagedLogUntilItsSuccessorIsWhole) {
    const ExpectedErrors errors("PurchaseLog");
    PurchaseRecord purchase = kPurchase;
    purchase.state = RecordState::Purchased;
    purchase.receipt = "receipt" + std::string(1000, '!');
    for (int i = 0; i < 12; ++i) {
        ASSERT_GT(PurchaseLog::add(purchase), 0);
    }
    std::string log = readFile(path());
    log.replace(log.size() / 2 / 4096 * 4096, 64, std::string(64, 'x'));
    ASSERT_TRUE(writeFileSafely(path(), log));
    {
        // Even six receipts of 1007 characters come to 6042 bytes, so no sufficient successor
        // fits. The second call shows that the first left no half-filled log that would pass for
        // the real one.
        const FileSizeLimit full(6000);
        EXPECT_FALSE(PurchaseLog::findUnfinished());
        EXPECT_FALSE(PurchaseLog::findUnfinished());
    }
    const auto saved = PurchaseLog::findUnfinished();
    ASSERT_TRUE(saved);
    EXPECT_GE(saved->size(), 6u);
}

TEST_F(PurchaseLogTest, leavesALogAloneThatIsOnlyBusy) {
    const ExpectedErrors errors("PurchaseLog");
    const int64_t id = PurchaseLog::add(kPurchase);
    {
        hmdb::HMDatabase other(path(), hmdb::HMDatabase::READ_WRITE);
        ASSERT_TRUE(other.open());
        // Locks the file until the connection closes at the end of the block, which also ends the
        // transaction.
        ASSERT_TRUE(other.executeFormattedQuery(nullptr, "BEGIN EXCLUSIVE;"));
        EXPECT_EQ(PurchaseLog::add(kPurchase), 0);
        EXPECT_FALSE(PurchaseLog::remove(id));
        EXPECT_FALSE(PurchaseLog::findUnfinished());
    }
    // Exactly one record is left: the addition during the lock wasn't stored, and the removal
    // didn't take effect.
    EXPECT_EQ(PurchaseLog::findStarted(kPurchase.productId)->size(), 1u);
    EXPECT_FALSE(std::filesystem::exists(path() + ".replaced-1"));
}

}  // namespace
