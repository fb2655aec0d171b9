// Creating, comparing and upgrading the tables of a database. The table "schema_" lists, by name,
// the SQL text with which each item of the file was made.

#include <algorithm>
#include <vector>

#include "litesql/Database.h"
#include "litesql/Errors.h"
#include "litesql/Statement.h"
#include "litesql/Transaction.h"

namespace litesql {

namespace {

// Names can't be bound as parameters, so they are written into the SQL as quoted identifiers, with
// each inner quote doubled: a"b becomes "a""b".
std::string quoted(std::string_view name) {
    std::string text = "\"";
    for (const char c : name) {
        text += c;
        if (c == '"') {
            text += c;
        }
    }
    return text + '"';
}

// Reads all rows before it returns, so the statement is given back before the caller changes
// tables; an open read would block a DROP TABLE. The SQL must have one "?" for the argument.
std::vector<std::string> firstColumn(Database& database, std::string_view sql,
                                     const char* argument) {
    Statement statement(database, sql);
    statement.bind(argument);
    std::vector<std::string> texts;
    while (statement.step()) {
        texts.push_back(statement.row().text(0));
    }
    return texts;
}

// Gives an empty list for a table that doesn't exist.
std::vector<std::string> columnsOf(Database& database, const char* table) {
    return firstColumn(database, "SELECT name FROM pragma_table_info(?)", table);
}

// A rebuilt table comes without its indexes, although the list still has them.
bool isLostIndex(Database& database, const Database::SchemaItem& item) {
    // The string_view makes this compare characters; two plain pointers would compare addresses.
    return item.type == std::string_view("index") &&
           firstColumn(database, "SELECT name FROM sqlite_master WHERE name = ?", item.name)
               .empty();
}

}  // namespace

// Each item is noted in "schema_" right after it is made, so unless the file has that table
// already, the schema must list it first.
void Database::create() {
    Transaction transaction(this);
    for (const SchemaItem& item : getSchema()) {
        apply(item);
    }
    transaction.commit();
}

// Compares the texts exactly, so even a changed space counts. Items that only the file has are not
// noticed.
bool Database::needsUpgrade() {
    const StoredSchema stored = storedSchema();
    return std::ranges::any_of(getSchema(), [&](const SchemaItem& item) {
        const auto old = stored.find(item.name);
        return old == stored.end() || old->second != item.sql;
    });
}

void Database::upgrade() {
    const StoredSchema stored = storedSchema();
    Transaction transaction(this);
    for (const SchemaItem& item : getSchema()) {
        const auto old = stored.find(item.name);
        // The index is looked up when the loop gets to it, not beforehand: rebuilding a table
        // earlier in the loop has dropped its indexes, and here they are made again. So a table
        // must stand before its indexes in the schema.
        if (old == stored.end() || isLostIndex(*this, item)) {
            apply(item);
        } else if (item.type == std::string_view("table") && old->second != item.sql) {
            rebuildTable(item);
        }
    }
    transaction.commit();
}

void Database::drop() {
    Transaction transaction(this);
    const auto tables = firstColumn(
        *this,
        "SELECT name FROM sqlite_master WHERE type = ? AND name NOT LIKE 'sqlite~_%' ESCAPE '~'",
        "table");
    for (const std::string& table : tables) {
        execute("DROP TABLE " + quoted(table));
    }
    transaction.commit();
}

Database::StoredSchema Database::storedSchema() {
    StoredSchema stored;
    try {
        Statement statement(*this, "SELECT name_, sql_ FROM schema_");
        while (statement.step()) {
            stored[statement.row().text(0)] = statement.row().text(1);
        }
    } catch (const SQLError& error) {
        // A busy or unreachable file must not pass for an empty one, or the upgrade would try to
        // make everything anew. A missing "schema_" is SQLITE_ERROR, thus Misfit, and goes on
        // below.
        if (error.fault() == Fault::Passing) {
            throw;
        }
        // A file without a list has nothing yet.
        stored.clear();
    }
    return stored;
}

void Database::apply(const SchemaItem& item) {
    execute(item.sql);
    record(item);
}

// Deletes the old entry first, so that a rebuilt item doesn't get a second one.
void Database::record(const SchemaItem& item) {
    Statement remove(*this, "DELETE FROM schema_ WHERE name_ = ? AND type_ = ?");
    remove.bind(item.name);
    remove.bind(item.type);
    remove.step();
    Statement insert(*this, "INSERT INTO schema_ (name_, type_, sql_) VALUES (?, ?, ?)");
    insert.bind(item.name);
    insert.bind(item.type);
    insert.bind(item.sql);
    insert.step();
}

// Moves the old table aside, makes the new one and copies the shared columns. From a, b, c to b,
// c, d, the columns "b","c" are copied and d gets its default; if d is NOT NULL without a default,
// the copy of any row fails. Needs the caller's transaction, as a stop halfway would leave the
// rows in the backup.
void Database::rebuildTable(const SchemaItem& table) {
    const std::string backup = table.name + std::string("backup");
    // Must be read before the renaming, after which the name stands for the new table.
    const std::vector<std::string> oldColumns = columnsOf(*this, table.name);
    execute("ALTER TABLE " + quoted(table.name) + " RENAME TO " + quoted(backup));
    execute(table.sql);

    std::string shared;
    for (const std::string& column : columnsOf(*this, table.name)) {
        if (std::ranges::find(oldColumns, column) != oldColumns.end()) {
            shared += (shared.empty() ? "" : ",") + quoted(column);
        }
    }
    // Without a shared column nothing is copied, and the new table starts empty.
    if (!shared.empty()) {
        execute("INSERT INTO " + quoted(table.name) + " (" + shared + ") SELECT " + shared +
                " FROM " + quoted(backup));
    }
    // The old indexes moved along with the renamed table and go with it, which frees their names.
    execute("DROP TABLE " + quoted(backup));
    record(table);
}

}  // namespace litesql
