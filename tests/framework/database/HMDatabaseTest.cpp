/*
 * Tests the SQLite wrapper on a small table in a file. Statements are written with printf-like
 * conversions, but the values are bound as parameters. Queries return a reader that is moved row
 * by row with next(), and failures come back as false or an empty reader, with details in an
 * HMError. Transactions and the detection of enciphered files are checked as well.
 */
#include "framework/database/HMDatabase.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include "framework/archive/LussetKey.h"
#include "framework/core/SafeFile.h"
#include "framework/database/EncryptingFileLayer.h"
#include "tests/kit/DeviceFolder.h"

using namespace hmdb;

namespace {

class SmallDatabase : public testing::Test {
protected:
    SmallDatabase() {
        EXPECT_TRUE(m_database.open());
        EXPECT_TRUE(m_database.executeFormattedQuery(
            &m_error,
            "CREATE TABLE transactions(id INTEGER PRIMARY KEY, price REAL, product TEXT)"));
    }

    // The order matters: the path comes from the folder and the database from the path, and in
    // reverse the database is gone before the folder.
    DeviceFolder m_folder;
    const std::string m_path = m_folder.path("btra");
    HMDatabase m_database{m_path, HMDatabase::READ_WRITE | HMDatabase::CREATE};
    HMError m_error;
};

}  // namespace

TEST_F(SmallDatabase, BindsValuesAndReadsThemBack) {
    // Would end the string and drop the table if it were pasted into the statement; bound, it is
    // stored as it is.
    const std::string hostile = "x'); DROP TABLE transactions; --";
    EXPECT_TRUE(m_database.executeFormattedQuery(
        &m_error, "INSERT INTO transactions(id, price, product) VALUES(%d,%f,%s)", 7, 1.5,
        hostile));
    EXPECT_EQ(m_database.lastInsertedRow(), 7);
    // A null pointer is bound as NULL, not as an empty text.
    const char* nothing = nullptr;
    EXPECT_TRUE(m_database.executeFormattedQuery(
        &m_error, "INSERT INTO transactions(id, product) VALUES(%d, %s)", int64_t{1} << 40,
        nothing));

    // "%%" becomes SQL's remainder operator, so id 7 gives 7 % 4 = 3.
    auto reader = m_database.executeFormattedQueryForRead(
        &m_error, "SELECT *, id %% 4 AS rest FROM transactions WHERE id >= %d ORDER BY id", 7);
    ASSERT_TRUE(reader && reader->next(&m_error));
    EXPECT_EQ(reader->intValue("id"), 7);
    EXPECT_EQ(reader->doubleValue("price"), 1.5);
    EXPECT_EQ(reader->textValue(2), hostile);
    EXPECT_EQ(reader->intValue("rest"), 3);
    ASSERT_TRUE(reader->next(&m_error));
    // 1 << 40 doesn't fit 32 bits, so %d must have kept the full width of its argument.
    EXPECT_EQ(reader->int64Value("id"), int64_t{1} << 40);
    EXPECT_TRUE(reader->isNull("product"));
    EXPECT_EQ(reader->textValue("product"), "");
    // Names are matched with their case. An unknown column isn't reported as null, and its number
    // reads as 0.
    EXPECT_FALSE(reader->isNull("Product"));
    EXPECT_EQ(reader->int64Value("other"), 0);

    m_database.close();  // the reader may end later
    // False with code 0 means that the rows have ended, not that something failed.
    EXPECT_FALSE(reader->next(&m_error));
    EXPECT_EQ(m_error.code, 0);
}

TEST_F(SmallDatabase, TellsWhatFailed) {
    EXPECT_FALSE(m_database.executeFormattedQueryForRead(&m_error, "SELEKT"));
    EXPECT_EQ(m_error.message, "build statement error!");
    // Within quotes the conversion is plain text to SQLite, so the argument has no parameter to go
    // to. The query below is the reverse, a parameter without an argument.
    EXPECT_FALSE(m_database.executeFormattedQueryForRead(
        &m_error, "SELECT * FROM transactions WHERE product = '%s'", "x"));
    EXPECT_EQ(m_error.code, -1);
    EXPECT_FALSE(m_database.executeFormattedQueryForRead(&m_error, "SELECT %d"));

    const char* insert = "INSERT INTO transactions(id) VALUES(%d)";
    EXPECT_TRUE(m_database.executeFormattedQuery(&m_error, insert, 1));
    EXPECT_FALSE(m_database.executeFormattedQuery(&m_error, insert, 1));
    EXPECT_EQ(m_error.code, SQLITE_CONSTRAINT);

    ASSERT_TRUE(writeFileSafely(m_path, std::string(5000, 'x')));
    HMDatabase damaged(m_path, HMDatabase::READ_WRITE);
    // SQLite reads the file only with the first statement, so opening succeeds and the damage
    // shows later.
    EXPECT_TRUE(damaged.open());
    EXPECT_FALSE(damaged.executeFormattedQuery(&m_error, "SELECT * FROM transactions"));
    EXPECT_EQ(m_error.code, SQLITE_NOTADB);
    // Without CREATE a missing file is an error and isn't made.
    EXPECT_FALSE(HMDatabase(m_folder.path("missing"), HMDatabase::READ_WRITE).open(&m_error));
    EXPECT_EQ(m_error.code, SQLITE_CANTOPEN);
}

TEST_F(SmallDatabase, TransactionsAreWholeOrNot) {
    const char* insert = "INSERT INTO transactions(price) VALUES(1)";
    EXPECT_FALSE(m_database.commitTransaction());
    EXPECT_TRUE(m_database.beginTransaction());
    // Transactions don't nest; the second begin is refused and the first goes on.
    EXPECT_FALSE(m_database.beginTransaction());
    m_database.executeFormattedQuery(nullptr, insert);
    EXPECT_TRUE(m_database.rollbackTransaction());
    EXPECT_TRUE(m_database.beginTransaction());
    m_database.executeFormattedQuery(nullptr, insert);
    EXPECT_TRUE(m_database.commitTransaction());

    // An error may end the transaction.
    EXPECT_TRUE(m_database.beginTransaction());
    // Row 1 exists from the commit above, so the conflict makes SQLite itself end the transaction.
    // The wrapper must notice, and the commit below has nothing left to do.
    EXPECT_FALSE(m_database.executeFormattedQuery(
        nullptr, "INSERT OR ROLLBACK INTO transactions(id) VALUES(1)"));
    EXPECT_FALSE(m_database.commitTransaction());

    // Closing in the middle of a transaction must also clear the wrapper's state, or the last
    // begin would be refused.
    EXPECT_TRUE(m_database.beginTransaction());
    m_database.close();
    EXPECT_TRUE(m_database.open());
    auto reader =
        m_database.executeFormattedQueryForRead(nullptr, "SELECT count(*) FROM transactions");
    ASSERT_TRUE(reader->next(nullptr));
    // Of the two inserts only the committed one remains.
    EXPECT_EQ(reader->intValue(0), 1);
    reader.reset();
    EXPECT_TRUE(m_database.beginTransaction());
}

TEST_F(SmallDatabase, FindsOutThatAFileIsEnciphered) {
    HK_register_vfs_hm40();
    // Registered before any file is opened, because both connections below need the key.
    const lussetBase::Data::LT159::LussetKey key("0123456789abcdef");
    HK_register_hm40_key(&key);
    const std::string path = m_folder.path("secret");
    HMDatabase made(path, 3, ENCRYPTING_FILE_LAYER);
    EXPECT_TRUE(made.open() && made.executeFormattedQuery(nullptr, "CREATE TABLE a(b)"));
    // No layer is named here; opening has to recognise the enciphered file by itself.
    HMDatabase found(path, HMDatabase::READ);
    EXPECT_TRUE(found.open() && found.executeFormattedQuery(nullptr, "SELECT b FROM a"));
}
