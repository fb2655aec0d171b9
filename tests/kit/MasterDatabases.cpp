/*
 * Lends a test the ten in-memory master databases through their global "current" pointers. The
 * constructor takes each from a spare kept per type, or creates it; the destructor empties the
 * tables and puts it back. Rows are added as plain SQL, and MasterCache is emptied after each
 * change so that nothing read earlier hides them. Since the pointers are global, only one
 * MasterDatabases may live at a time.
 */
#include "tests/kit/MasterDatabases.h"

#include <regex>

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
#include "db/models/MasterCache.h"
#include "sample/resources/MasterData.h"

template <class Function>
static void forEachDatabase(Function function) {
    function(masterdb::MasterDatabase::current);
    function(masterdb2::MasterDatabase2::current);
    function(masterdb3::MasterDatabase3::current);
    function(masterdb4::MasterDatabase4::current);
    function(masterdb5::MasterDatabase5::current);
    function(masterdb6::MasterDatabase6::current);
    function(masterdb7::MasterDatabase7::current);
    function(masterdb8::MasterDatabase8::current);
    function(masterdb9::MasterDatabase9::current);
    function(masterdb10::MasterDatabase10::current);
}

// Making hundreds of tables takes longer than most tests, so emptied databases are used again.
template <class Database>
static std::unique_ptr<Database>& spare() {
    static std::unique_ptr<Database> spare;
    return spare;
}

static void emptyTables(litesql::Database& database) {
    for (const auto& item : database.getSchema()) {
        // Only rows go, while the tables stay for the next test. LiteSQL's own schema_ table
        // describes them and must keep its rows.
        if (std::string_view(item.type) == "table" && std::string_view(item.name) != "schema_") {
            database.execute("DELETE FROM " + std::string(item.name));
        }
    }
}

MasterDatabases::MasterDatabases() {
    forEachDatabase([]<class Database>(std::unique_ptr<Database>& current) {
        current = std::move(spare<Database>());
        if (!current) {
            current = std::make_unique<Database>("sqlite3", "database=:memory:");
            current->create();
        }
    });
}

MasterDatabases::~MasterDatabases() {
    // Cached rows would otherwise reach the next test, which gets the same databases.
    MasterCache::emptyAll();
    forEachDatabase([]<class Database>(std::unique_ptr<Database>& current) {
        // A test may have reset one; its spare then stays null, and the next constructor creates
        // it anew.
        if (current) {
            emptyTables(*current);
            spare<Database>() = std::move(current);
        }
    });
}

void addRows(litesql::Database& database, const litesql::Table& table, std::string columns,
             const std::string& rows) {
    // Callers name columns without the underscore they end with in the tables: "areaId, name"
    // becomes "areaId_, name_". The rows go in unchanged, so texts need their SQL quotes.
    columns = std::regex_replace(columns, std::regex("\\w+"), "$&_");
    database.execute("INSERT INTO " + std::string(table.name) + " (" + columns + ") VALUES " +
                     rows);
    MasterCache::emptyAll();
}

void addSampleRows() {
    fillMasterDatabases(".");
    // What was read before had none of them.
    MasterCache::emptyAll();
}
