/*
 * Opens, upgrades, drops and overfills databases in real files. TestDatabase gets its schema from
 * the test, so that one file can be opened first as an old version and then as a newer one.
 * makeOldFile() writes the old version with three rows, and ask() puts the first column of an
 * answer into one string, so that a whole result fits into one expectation.
 */
#include "litesql/Database.h"

#include <gtest/gtest.h>

#include "framework/core/SafeFile.h"
#include "litesql/Errors.h"
#include "litesql/Statement.h"
#include "litesql/Transaction.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/FaultOf.h"

namespace {

using Item = litesql::Database::SchemaItem;

constexpr Item kList{"schema_", "table",
                     "CREATE TABLE schema_ (name_ TEXT, type_ TEXT, sql_ TEXT)"};
constexpr Item kIndex{"Crew_name_idx", "index", "CREATE INDEX Crew_name_idx ON Crew_ (name_)"};
constexpr Item kOldSchema[] = {
    kList,
    {"Crew_", "table", "CREATE TABLE Crew_ (id_ INTEGER PRIMARY KEY,name_ TEXT,rank_ INTEGER)"},
    kIndex};
// Against the old schema, Crew_ loses rank_ and gains bounty_ before name_, and Ship_ with its
// index is new.
constexpr Item kNewSchema[] = {
    kList,
    {"Crew_", "table", "CREATE TABLE Crew_ (id_ INTEGER PRIMARY KEY,bounty_ BIGINT,name_ TEXT)"},
    {"Ship_", "table", "CREATE TABLE Ship_ (id_ INTEGER PRIMARY KEY)"},
    kIndex,
    {"Ship_id_idx", "index", "CREATE INDEX Ship_id_idx ON Ship_ (id_)"}};
// The old file has two rows named Ann, so the UNIQUE column can't take them over and the upgrade
// has to fail.
constexpr Item kImpossibleSchema[] = {
    kList,
    {"Ship_", "table", "CREATE TABLE Ship_ (id_ INTEGER PRIMARY KEY)"},
    {"Crew_", "table", "CREATE TABLE Crew_ (id_ INTEGER PRIMARY KEY,name_ TEXT UNIQUE)"},
    kIndex};

class TestDatabase : public litesql::Database {
public:
    TestDatabase(const std::string& path, std::span<const Item> schema)
        : Database("sqlite3", "vfs=unix;database=" + path), m_schema(schema) {}

    std::span<const SchemaItem> getSchema() const override { return m_schema; }

    std::string ask(std::string_view sql) {
        litesql::Statement statement(*this, sql);
        std::string answer;
        while (statement.step()) {
            // A space follows every value, also the last; no rows give an empty string.
            answer += statement.row().text(0) + " ";
        }
        return answer;
    }

private:
    // Only a view: the array must outlive the database, as the constants above do.
    std::span<const Item> m_schema;
};

class DatabaseTest : public testing::Test {
protected:
    void makeOldFile() {
        TestDatabase database(m_path, kOldSchema);
        database.create();
        // The doubled name, the missing rank and the gap in the ids are what the upgrade tests
        // look for afterwards.
        database.execute("INSERT INTO Crew_ VALUES (1,'Ann',5),(2,'Bo',NULL),(7,'Ann',6)");
    }

    DeviceFolder m_folder;
    // Declared after the folder because its initial value is taken from it.
    std::string m_path = m_folder.path("test.db");
};

TEST_F(DatabaseTest, refusesWhatItCannotOpen) {
    const auto error = [](const char* backend, const std::string& connection) -> std::string {
        try {
            litesql::Database database(backend, connection);
        } catch (const litesql::DatabaseError& error) {
            return error.what();
        }
        return "opened";
    };
    EXPECT_EQ(error("mysql", "database=" + m_path), "DatabaseError: Unknown backend: mysql");
    EXPECT_EQ(error("sqlite3", "vfs=unix"), "DatabaseError: no database-param specified");
    // Here any DatabaseError will do, while the two cases above fix the exact message.
    EXPECT_NE(error("sqlite3", "database=" + m_path + ";vfs=nosuch"), "opened");
    EXPECT_NE(error("sqlite3", "database=" + m_folder.path("none/test.db")), "opened");
}

TEST_F(DatabaseTest, upgradesAnOlderFile) {
    makeOldFile();
    TestDatabase database(m_path, kNewSchema);
    EXPECT_TRUE(database.needsUpgrade());
    database.upgrade();
    EXPECT_FALSE(database.needsUpgrade());
    // The rows keep their ids and names. bounty_ is new and therefore NULL, which would make the
    // whole joined text NULL without ifnull.
    EXPECT_EQ(database.ask("SELECT id_ || name_ || ifnull(bounty_, '-') FROM Crew_ ORDER BY id_"),
              "1Ann- 2Bo- 7Ann- ");
    EXPECT_EQ(database.ask("SELECT name FROM sqlite_master ORDER BY name"),
              "Crew_ Crew_name_idx Ship_ Ship_id_idx schema_ ");
    // The list that the database keeps of itself must agree with what SQLite really holds.
    EXPECT_EQ(database.ask("SELECT name_ FROM schema_ ORDER BY name_"),
              "Crew_ Crew_name_idx Ship_ Ship_id_idx schema_ ");
}

TEST_F(DatabaseTest, leavesTheOldFileWhenAnUpgradeFails) {
    makeOldFile();
    TestDatabase database(m_path, kImpossibleSchema);
    EXPECT_EQ(faultOf([&] { database.upgrade(); }), litesql::Fault::Misfit);
    // rank_ can still be read, and Ship_ is absent below, so the failed upgrade has left no half
    // of its work.
    EXPECT_EQ(database.ask("SELECT rank_ FROM Crew_ ORDER BY id_"), "5 NULL 6 ");
    EXPECT_EQ(database.ask("SELECT name FROM sqlite_master ORDER BY name"),
              "Crew_ Crew_name_idx schema_ ");
    EXPECT_FALSE(TestDatabase(m_path, kOldSchema).needsUpgrade());
}

TEST_F(DatabaseTest, canBeMadeAgainAfterDrop) {
    makeOldFile();
    TestDatabase database(m_path, kNewSchema);
    // The table is in no schema and its name holds a space and a quote, so drop() must find it in
    // the file and quote it properly.
    database.execute("CREATE TABLE \"left \"\" over\" (a)");
    database.drop();
    EXPECT_EQ(database.ask("SELECT name FROM sqlite_master"), "");
    database.create();
    EXPECT_FALSE(database.needsUpgrade());
}

TEST_F(DatabaseTest, reportsAFileThatIsNoDatabase) {
    const std::string text(5000, 'x');
    ASSERT_TRUE(writeFileSafely(m_path, text));
    // SQLite reads the file only when it is first needed, so opening it succeeds even here.
    TestDatabase database(m_path, kOldSchema);
    EXPECT_TRUE(database.needsUpgrade());
    EXPECT_EQ(faultOf([&] { database.upgrade(); }), litesql::Fault::Damaged);
    // The failed upgrade must leave the foreign file byte for byte as it was.
    EXPECT_EQ(readFile(m_path), text);
}

TEST_F(DatabaseTest, staysReadableWhileLockedAndWhenFull) {
    makeOldFile();
    TestDatabase owner(m_path, kOldSchema);
    TestDatabase other(m_path, kOldSchema);
    {
        litesql::Transaction transaction(&owner);
        owner.execute("DELETE FROM Crew_");
        // A second writer is turned away while the first one's transaction is open, but a reader
        // still sees the three committed rows. Leaving the block without a commit brings them back
        // for the owner too.
        EXPECT_EQ(faultOf([&] { other.execute("DELETE FROM Crew_"); }), litesql::Fault::Passing);
        EXPECT_EQ(other.ask("SELECT count(*) FROM Crew_"), "3 ");
    }

    // With pages of 4096 bytes, six hold 24576 bytes, far less than the blob of 100000.
    owner.execute("PRAGMA max_page_count = 6");
    const auto fill = [&] {
        litesql::Transaction transaction(&owner);
        // This deletion succeeds before the insertion fails, so the count of 3 below shows that
        // both were undone.
        owner.execute("DELETE FROM Crew_");
        owner.execute("INSERT INTO Crew_ VALUES (9, zeroblob(100000), 0)");
    };
    EXPECT_EQ(faultOf(fill), litesql::Fault::Passing);
    EXPECT_EQ(owner.ask("SELECT count(*) FROM Crew_"), "3 ");
}

}  // namespace
