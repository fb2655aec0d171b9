#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "litesql/Expr.h"

struct sqlite3;
struct sqlite3_stmt;

namespace litesql {

struct Table;

// An open SQLite file and the tables that it should have. One thread at a time uses it; the records
// and statements made with it must not outlive it.
class Database {
public:
    struct SchemaItem {
        const char* name;
        const char* type;  // "table" or "index"
        const char* sql;
    };

    // Opens the file, or makes an empty one. The backend is "sqlite3"; the connection text holds
    // "key=value" pairs joined by ";": the path as "database", SQLite's file layer as "vfs".
    Database(const std::string& backendType, const std::string& connInfo);
    virtual ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    virtual std::span<const SchemaItem> getSchema() const { return {}; }

    void create();
    // Whether the file lacks an item of the schema or holds another form of it.
    bool needsUpgrade();
    // Brings the file to the schema. Rows keep the columns that the old and the new table share.
    void upgrade();
    // Removes everything, so that create() can follow.
    void drop();

    void execute(std::string_view sql);
    // Deletes the rows that meet a condition; an empty one deletes all.
    void delete_(const Table& table, const Expr& condition = {});
    int64_t lastInsertId() const;

    // For whoever keeps in memory what the open transaction has written: tells him if that is
    // undone. Without a transaction nothing can be.
    void whenUndone(std::function<void()> tell);

private:
    friend class Statement;
    friend class Transaction;

    using StoredSchema = std::unordered_map<std::string, std::string>;  // SQL texts by name

    sqlite3_stmt* prepare(std::string_view sql);
    void release(sqlite3_stmt* statement);
    [[noreturn]] void fail(int result);

    StoredSchema storedSchema();
    void apply(const SchemaItem& item);
    void record(const SchemaItem& item);
    void rebuildTable(const SchemaItem& table);

    sqlite3* m_connection = nullptr;
    std::vector<std::function<void()>> m_undoings;               // of the open transaction
    std::map<std::string_view, sqlite3_stmt*> m_idleStatements;  // by their own text
};

// The database itself; DatabaseError when it is not open.
Database& openDatabase(Database* database);

}  // namespace litesql
