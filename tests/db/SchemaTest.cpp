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
#include "litesql/Statement.h"
#include "tests/kit/DeviceFolder.h"

namespace {

template <class Database>
std::unique_ptr<litesql::Database> open(const std::string& connection) {
    return std::make_unique<Database>("sqlite3", connection);
}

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
    std::ifstream file("src/db/schema/schema.tsv");
    std::string database, space, table, column, kind, unique, indexed, line;
    std::getline(file, line);
    while (std::getline(file, line)) {
        std::istringstream(line) >> database >> space >> table >> column >> kind >> unique >>
            indexed;
        databases[database] += table + "_ " + column + "_ " + types.at(kind) +
                               (unique == "1" ? " unique" : "") +
                               (indexed == "1" ? " indexed" : "") + "\n";
    }
    return databases;
}

// The same of the tables that a file has.
std::string storedColumns(litesql::Database& database) {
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

TEST(SchemaTest, makesEveryDatabaseAsTheTableFileSays) {
    const DeviceFolder folder;
    const auto described = describedColumns();
    ASSERT_EQ(described.size(), kDatabases.size());
    for (const auto& [name, openDatabase] : kDatabases) {
        const std::string connection = "database=" + folder.path(name);
        openDatabase(connection)->create();
        const auto database = openDatabase(connection);
        EXPECT_FALSE(database->needsUpgrade()) << name;
        EXPECT_EQ(storedColumns(*database), described.at(name));
    }
}

// Stored files hold these texts; a changed blank would rebuild their tables.
TEST(SchemaTest, writesTheTextsThatStoredFilesHold) {
    const DeviceFolder folder;
    const korveldb::KorvelDatabase database("sqlite3", "database=" + folder.path("korvel.db"));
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
    ASSERT_EQ(schema.size(), 121u);
    for (const auto& expected : cases) {
        EXPECT_EQ(schema[expected.place].name, expected.name);
        EXPECT_EQ(schema[expected.place].type, expected.type);
        EXPECT_EQ(schema[expected.place].sql, expected.sql);
    }
}

}  // namespace
