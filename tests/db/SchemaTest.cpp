/*
 * Compares the database schemas in the code with the table file and with the texts that stored
 * files hold. Both the table file and a real database are turned into the same lines of text, one
 * for each column, which are then compared. The databases are written to a temporary folder
 * through the encrypting file layer, so creating, reopening and upgrading run on files as in the
 * app. A derived database with altered texts plays the part of an older file.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "db/device/DeviceDatabase.h"
#include "db/master/MasterDatabase.h"
#include "db/master/MasterDatabase10.h"
#include "db/master/MasterDatabase2.h"
#include "db/master/MasterDatabase3.h"
#include "db/master/MasterDatabase4.h"
#include "db/master/MasterDatabase5.h"
#include "db/master/MasterDatabase6.h"
#include "db/master/MasterDatabase7.h"
#include "db/master/MasterDatabase8.h"
#include "db/master/MasterDatabase9.h"
#include "db/user/KorvelDatabase.h"
#include "db/user/Message.h"
#include "db/user/TableSyncState.h"
#include "db/user/User.h"
#include "db/user/UserDeck.h"
#include "framework/archive/LussetKey.h"
#include "framework/database/EncryptingFileLayer.h"
#include "litesql/DataSource.h"
#include "tests/kit/DeviceFolder.h"

namespace {

// Gives every database class the same signature, so that the table below can hold them as plain
// function pointers.
template <class Database>
std::unique_ptr<litesql::Database> open(const std::string& connection) {
    return std::make_unique<Database>("sqlite3", connection);
}

// The keys have to match the first column of the table file, as they are used to look up the
// described columns.
const std::map<std::string, std::unique_ptr<litesql::Database> (*)(const std::string&)> kDatabases{
    {"KorvelDatabase", open<korveldb::KorvelDatabase>},
    {"DeviceDatabase", open<devicedb::DeviceDatabase>},
    {"MasterDatabase", open<masterdb::MasterDatabase>},
    {"MasterDatabase2", open<masterdb2::MasterDatabase2>},
    {"MasterDatabase3", open<masterdb3::MasterDatabase3>},
    {"MasterDatabase4", open<masterdb4::MasterDatabase4>},
    {"MasterDatabase5", open<masterdb5::MasterDatabase5>},
    {"MasterDatabase6", open<masterdb6::MasterDatabase6>},
    {"MasterDatabase7", open<masterdb7::MasterDatabase7>},
    {"MasterDatabase8", open<masterdb8::MasterDatabase8>},
    {"MasterDatabase9", open<masterdb9::MasterDatabase9>},
    {"MasterDatabase10", open<masterdb10::MasterDatabase10>}};

// What the table file says of each database: a line for each column.
std::map<std::string, std::string> describedColumns() {
    const std::map<std::string, std::string> types{{"boolean", "INTEGER"}, {"integer", "INTEGER"},
                                                   {"bigint", "BIGINT"},   {"ubigint", "BIGINT"},
                                                   {"string", "TEXT"},     {"double", "DOUBLE"},
                                                   {"datetime", "INTEGER"}};
    std::map<std::string, std::string> databases;
    // The path is relative, so the tests have to run from the folder that holds src.
    std::ifstream file("src/db/schema/schema.tsv");
    std::string database, space, table, column, kind, unique, indexed, line;
    // The first line holds the headings.
    std::getline(file, line);
    while (std::getline(file, line)) {
        // Reading splits at blanks, so a line needs all seven fields, none of them empty.
        std::istringstream(line) >> database >> space >> table >> column >> kind >> unique >>
            indexed;
        // Names get the underscore that the stored tables have: the tableName column of
        // TableSyncState, a unique string, begins as "TableSyncState_ tableName_ TEXT unique". A
        // kind that is not in the list above makes at throw.
        databases[database] += table + "_ " + column + "_ " + types.at(kind) +
                               (unique == "1" ? " unique" : "") +
                               (indexed == "1" ? " indexed" : "") + "\n";
    }
    return databases;
}

// The same of the tables that a file has.
std::string storedColumns(litesql::Database& database) {
    // SQLite keeps an index of its own for a UNIQUE column, so the list of indexes tells which
    // columns are unique. An ordinary index counts only if its name and its whole text are as
    // expected: for id_ of TableSyncState_ that is TableSyncState_id_idx. Sorting by rowid and cid
    // keeps the order in which tables and columns were made, and schema_ is left out because it is
    // the bookkeeping table.
    litesql::Statement columns(database, R"(
        SELECT t.name || ' ' || c.name || ' ' || c.type ||
               CASE WHEN EXISTS (SELECT 1 FROM pragma_index_list(t.name) i, pragma_index_info(i.name) f
                                 WHERE i."unique" AND f.name = c.name) THEN ' unique' ELSE '' END ||
               CASE WHEN EXISTS (SELECT 1 FROM sqlite_master i WHERE i.type = 'index' AND
                                 i.name = t.name || c.name || 'idx' AND i.tbl_name = t.name AND
                                 i.sql = 'CREATE INDEX ' || i.name || ' ON ' || t.name || ' (' || c.name || ')')
                    THEN ' indexed' ELSE '' END
        FROM sqlite_master t, pragma_table_info(t.name) c
        WHERE t.type = 'table' AND t.name <> 'schema_' ORDER BY t.rowid, c.cid)");
    std::string lines;
    while (columns.step()) {
        lines += columns.row().text(0) + "\n";
    }
    return lines;
}

class SchemaTest : public testing::Test {
protected:
    SchemaTest() {
        // The layer and its key have to be registered before the first connection, which asks for
        // the layer by name.
        HK_register_vfs_hm40();
        const lussetBase::Data::LT159::LussetKey key("0123456789abcdef01234567");
        HK_register_hm40_key(&key);
    }

    std::string connection(const std::string& name) const {
        return "database=" + m_folder.path(name) + ";vfs=" + ENCRYPTING_FILE_LAYER;
    }

    const DeviceFolder m_folder;
    const std::map<std::string, std::string> m_described = describedColumns();
};

TEST_F(SchemaTest, makesEveryDatabaseAsTheTableFileSays) {
    // Equal sizes make sure that the table file describes no database that is missing from the
    // list; a missing description would make at throw below.
    ASSERT_EQ(m_described.size(), kDatabases.size());
    for (const auto& [name, openDatabase] : kDatabases) {
        // The first object is gone at the end of this statement. The checks then use a new one, so
        // they see what was written to the file.
        openDatabase(connection(name))->create();
        const auto database = openDatabase(connection(name));
        EXPECT_FALSE(database->needsUpgrade()) << name;
        EXPECT_EQ(storedColumns(*database), m_described.at(name));
    }
}

// The player's database as an earlier version made it: two tables lack a column, one has another.
class EarlierDatabase : public korveldb::KorvelDatabase {
public:
    explicit EarlierDatabase(const std::string& connection)
        : KorvelDatabase("sqlite3", connection) {
        // For each table the piece of its text as it is now and what stood there before. An empty
        // second text takes the column away; TableSyncState_ gets dirty_ in place of state_.
        const std::map<std::string, std::pair<std::string, std::string>> changes{
            {"UserDeck_", {",needSync_ INTEGER", ""}},
            {"Message_", {",giftId_ BIGINT", ""}},
            {"TableSyncState_", {",state_ INTEGER", ",dirty_ TEXT"}}};
        // The class name is needed here: a plain call would reach the override below, whose list
        // is still empty.
        for (SchemaItem item : KorvelDatabase::getSchema()) {
            if (const auto change = changes.find(item.name); change != changes.end()) {
                // The schema item only points to its text, so the changed one must stay alive and
                // in place. A deque does not move its elements when it grows at the end, as a
                // vector would.
                std::string& sql = m_texts.emplace_back(item.sql);
                const auto& [now, then] = change->second;
                // If the column's text in the schema changes, find gives npos and replace throws,
                // so an outdated entry above cannot go unnoticed.
                sql.replace(sql.find(now), now.size(), then);
                item.sql = sql.c_str();
            }
            m_schema.push_back(item);
        }
    }

    std::span<const SchemaItem> getSchema() const override { return m_schema; }

private:
    std::vector<SchemaItem> m_schema;
    std::deque<std::string> m_texts;
};

TEST_F(SchemaTest, upgradesAnEarlierFileWithItsRowsAndIndexes) {
    {
        EarlierDatabase earlier(connection("korvel.db"));
        earlier.create();
        earlier.execute("INSERT INTO UserDeck_ (id_, deckNo_, uniqueId_) VALUES (4, 2, -1)");
        earlier.execute("INSERT INTO Message_ (id_, messageBody_) VALUES (5, 'ahoy')");
        earlier.execute("INSERT INTO TableSyncState_ (tableName_, dirty_) VALUES ('Friend_', 'x')");
        earlier.execute("INSERT INTO User_ (id_) VALUES (1)");
    }
    korveldb::KorvelDatabase database("sqlite3", connection("korvel.db"));
    ASSERT_TRUE(database.needsUpgrade());
    database.upgrade();
    EXPECT_FALSE(database.needsUpgrade());

    const auto deck = litesql::select<korveldb::UserDeck>(&database).one();
    EXPECT_EQ(deck.id, 4);
    EXPECT_EQ(deck.deckNo, 2);
    // The -1 stored above is read back as an unsigned number with all 64 bits set. The column
    // needSync_ did not exist in the old row and has to read as false.
    EXPECT_EQ(deck.uniqueId, ~0ull);
    EXPECT_FALSE(deck.needSync);
    EXPECT_EQ(litesql::select<korveldb::Message>(&database).one().messageBody, "ahoy");
    EXPECT_EQ(litesql::select<korveldb::TableSyncState>(&database).one().tableName, "Friend_");
    EXPECT_TRUE(litesql::select<korveldb::User>(&database).isExist());

    // Splits into a sorted multiset, so that the comparison does not depend on the order of tables
    // and columns, which an upgrade may change. Lines that occur twice still count twice.
    const auto lines = [](const std::string& text) {
        std::istringstream stream(text);
        std::multiset<std::string> lines;
        for (std::string line; std::getline(stream, line);) {
            lines.insert(line);
        }
        return lines;
    };
    EXPECT_EQ(lines(storedColumns(database)), lines(m_described.at("KorvelDatabase")));
}

// Stored files hold these texts; a changed blank would rebuild their tables.
TEST_F(SchemaTest, writesTheTextsThatStoredFilesHold) {
    // Nothing is created here; only the schema list of the object is read.
    const korveldb::KorvelDatabase database("sqlite3", connection("korvel.db"));
    const auto schema = database.getSchema();
    const struct {
        size_t place;
        std::string name, type, sql;
    } cases[] = {
        {0, "schema_", "table", "CREATE TABLE schema_ (name_ TEXT, type_ TEXT, sql_ TEXT)"},
        {1, "TableSyncState_", "table",
         "CREATE TABLE TableSyncState_ (id_ INTEGER PRIMARY KEY,type_ TEXT,tableName_ TEXT UNIQUE,"
         "lastSyncTimestamp_ INTEGER,lastSyncAppVersion_ TEXT,state_ INTEGER)"},
        {46, "TableSyncState_id_idx", "index",
         "CREATE INDEX TableSyncState_id_idx ON TableSyncState_ (id_)"},
        {120, "UserDebug_id_idx", "index", "CREATE INDEX UserDebug_id_idx ON UserDebug_ (id_)"},
    };
    // Has to stop the test if it fails, because the cases reach up to place 120, the last of 121.
    ASSERT_EQ(schema.size(), 121u);
    for (const auto& expected : cases) {
        EXPECT_EQ(schema[expected.place].name, expected.name);
        EXPECT_EQ(schema[expected.place].type, expected.type);
        EXPECT_EQ(schema[expected.place].sql, expected.sql);
    }
}

}  // namespace
