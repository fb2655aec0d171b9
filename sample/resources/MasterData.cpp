/*
 * Makes the master databases and fills them from tables of text. makeMasterDatabases prepares the
 * folder, has the databases created, fills and closes them and lists their files;
 * fillMasterDatabases does the middle part for databases that are already open. The schema decides
 * which database a table belongs to and which columns and kinds it has, and insert turns the texts
 * of a row into values by these kinds. The databases are reached through the global current
 * pointers, so creating, filling and closing must keep this order.
 */
#include "sample/resources/MasterData.h"

#include <algorithm>
#include <map>
#include <set>
#include <stdexcept>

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
#include "framework/core/AndroidContext.h"
#include "framework/core/Directory.h"
#include "framework/core/TextTools.h"
#include "litesql/Statement.h"
#include "litesql/Transaction.h"
#include "net/stores/LocalDatabases.h"
#include "sample/resources/PlayDay.h"
#include "sample/resources/TableFile.h"

namespace fs = std::filesystem;

namespace {

using Databases = std::map<std::string, litesql::Database*>;  // by the namespace of their records

// Opens nothing itself: it collects plain pointers to databases that must exist already. They
// don't own them and must not be used after closeDatabases. The keys have to match the namespaces
// in schema.tsv.
Databases openDatabases() {
    return {{"masterdb", masterdb::MasterDatabase::current.get()},
            {"masterdb2", masterdb2::MasterDatabase2::current.get()},
            {"masterdb3", masterdb3::MasterDatabase3::current.get()},
            {"masterdb4", masterdb4::MasterDatabase4::current.get()},
            {"masterdb5", masterdb5::MasterDatabase5::current.get()},
            {"masterdb6", masterdb6::MasterDatabase6::current.get()},
            {"masterdb7", masterdb7::MasterDatabase7::current.get()},
            {"masterdb8", masterdb8::MasterDatabase8::current.get()},
            {"masterdb9", masterdb9::MasterDatabase9::current.get()},
            {"masterdb10", masterdb10::MasterDatabase10::current.get()}};
}

void closeDatabases() {
    masterdb::MasterDatabase::current.reset();
    masterdb2::MasterDatabase2::current.reset();
    masterdb3::MasterDatabase3::current.reset();
    masterdb4::MasterDatabase4::current.reset();
    masterdb5::MasterDatabase5::current.reset();
    masterdb6::MasterDatabase6::current.reset();
    masterdb7::MasterDatabase7::current.reset();
    masterdb8::MasterDatabase8::current.reset();
    masterdb9::MasterDatabase9::current.reset();
    masterdb10::MasterDatabase10::current.reset();
}

struct Table {
    std::string room;
    std::vector<std::pair<std::string, std::string>> columns;  // with their kinds
};

// The schema has one row for a column, so a table grows row by row, with its columns in the order
// of the file.
std::map<std::string, Table> readSchema(const fs::path& source) {
    std::map<std::string, Table> tables;
    for (const auto& row : TableFile::read(source / "src/db/schema/schema.tsv")) {
        Table& table = tables[row.text("table")];
        table.room = row.text("namespace");
        table.columns.emplace_back(row.text("column"), row.text("kind"));
    }
    return tables;
}

// A column that the rows leave out is 0 or empty; a date without a value is long past.
void insert(litesql::Database& database, const std::string& name, const Table& table,
            const TableFile::Row& row, int id) {
    // Columns id and type of a table X give "INSERT INTO X_ (id_,type_) VALUES (?,?)".
    std::string columns;
    std::string marks;
    for (const auto& [column, kind] : table.columns) {
        columns += (columns.empty() ? "" : ",") + column + "_";
        marks += marks.empty() ? "?" : ",?";
    }
    litesql::Statement statement(
        database, "INSERT INTO " + name + "_ (" + columns + ") VALUES (" + marks + ")");
    // Goes through the columns in the same order as above, so that values and marks correspond.
    // The order of the cases counts: id, type and relative days come before the plain kinds.
    for (const auto& [column, kind] : table.columns) {
        std::string value = row.text(column);
        if (column == "id" && value.empty()) {
            statement.bind(id);
        } else if (column == "type") {
            // The type is the table's name, whatever the row says.
            statement.bind(std::string_view(name));
        } else if (PlayDay::isRelative(value) && kind != "string") {
            // Must come before the conversions to numbers, which can't read a relative day.
            // Columns of strings keep such a text as it is.
            statement.bind(PlayDay::valueOf(value, column));
        } else if (kind == "string") {
            // Lines of texts; JSON has marks of its own for them.
            if (!value.starts_with('{') && !value.starts_with('[')) {
                UtilityForKorvel::strReplace(value, "\\n", "\n");
            }
            statement.bind(std::string_view(value));
        } else if (kind == "double") {
            statement.bind(std::atof(value.c_str()));
        } else if (kind == "datetime" && value.empty()) {
            statement.bind(1);
        } else {
            // An empty text gives 0 here, as it does with atof above.
            statement.bind(std::atoll(value.c_str()));
        }
    }
    statement.step();
}

// insert asks for the schema's columns and would pass over a misspelt one in silence; this stops
// with the file's name instead.
void checkColumns(const fs::path& file, const Table& table, const TableFile::Row& row) {
    for (const auto& [name, value] : row.cells()) {
        if (std::none_of(table.columns.begin(), table.columns.end(),
                         [&](const auto& column) { return column.first == name; })) {
            throw std::runtime_error(file.string() + ": no column " + name);
        }
    }
}

}  // namespace

void fillMasterDatabases(const fs::path& source) {
    const Databases databases = openDatabases();
    const std::map<std::string, Table> schema = readSchema(source);
    // Counts the rows of a table across its files, including those that bring an id of their own:
    // the third row without one gets 3.
    std::map<std::string, int> lastIds;
    // A directory has no fixed order. The set sorts the files, so the running ids come out the
    // same each time; MstCharacter.pairs.tsv is read before MstCharacter.tsv.
    const std::set<fs::path> files(fs::directory_iterator(source / "sample/resources/rows"), {});
    for (const fs::path& file : files) {
        const std::string whole = file.filename();
        // Up to the first dot, so that several files can fill one table.
        const std::string name = whole.substr(0, whole.find('.'));
        const auto table = schema.find(name);
        if (table == schema.end()) {
            throw std::runtime_error(file.string() + ": no such table");
        }
        litesql::Database& database = *databases.at(table->second.room);
        // One transaction for a file; the commit is reached when its rows have all passed.
        litesql::Transaction transaction(&database);
        for (const TableFile::Row& row : TableFile::read(file)) {
            checkColumns(file, table->second, row);
            insert(database, name, table->second, row, ++lastIds[name]);
        }
        transaction.commit();
    }
    // The server's importer makes them of attribute and types.
    for (const char* const update :
         {"UPDATE MstCharacter_ SET attributesForFilter_ = 1 << (attributeId_ - 1) "
          "WHERE attributesForFilter_ = 0 AND attributeId_ BETWEEN 1 AND 5",
          "UPDATE MstCharacter_ SET typesForFilter_ = (1 << (characterType_ - 1)) | "
          "CASE WHEN subCharacterType_ BETWEEN 1 AND 8 THEN 1 << (subCharacterType_ - 1) "
          "ELSE 0 END WHERE typesForFilter_ = 0 AND characterType_ BETWEEN 1 AND 8"}) {
        // Runs after the files because a table may be spread over several. Attribute 3 becomes 4,
        // and types 2 and 5 become 2 | 16 = 18. Rows with a value other than 0 keep it.
        litesql::Statement(*databases.at("masterdb"), update).step();
    }
}

std::vector<fs::path> makeMasterDatabases(const fs::path& source, const fs::path& folder) {
    LT_android_get_context()->filesDir = folder;
    lussetBase::IO::Directory::getIMP()->initialize();
    if (!LocalDatabases::createMasterDatabase()) {
        throw std::runtime_error("the master databases could not be made");
    }
    fillMasterDatabases(source);
    // Comes before the listing, so the files are handed out after the program has let go of its
    // databases.
    closeDatabases();

    std::vector<fs::path> files;
    for (const auto& file : fs::directory_iterator(folder / "Cache")) {
        // Passes over whatever else lies in the folder.
        if (file.path().extension() == ".db") {
            files.push_back(file.path());
        }
    }
    std::sort(files.begin(), files.end());
    return files;
}
