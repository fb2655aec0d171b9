#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

#include "litesql/Value.h"

struct sqlite3_stmt;

namespace litesql {

class Database;

// One row of a result, valid until its statement goes on. Any value can be read as a number: the
// leading digits of a text, 0 when it has none.
class Record {
public:
    explicit Record(sqlite3_stmt* statement) : m_statement(statement) {}

    int size() const;
    int64_t integer(int column) const;
    double real(int column) const;
    // A missing value reads as "NULL".
    std::string text(int column) const;

private:
    sqlite3_stmt* m_statement;
};

// A prepared statement. The database keeps it for the next one with the same text.
class Statement {
public:
    Statement(Database& database, std::string_view sql);
    Statement(Statement&& other) noexcept;
    Statement& operator=(Statement&&) = delete;
    ~Statement();

    // Each gives the next "?" its value.
    void bind(std::integral auto number) { bindInteger(static_cast<int64_t>(number)); }
    void bind(double number);
    void bind(std::string_view text);
    // Without a copy: the text outlives the statement.
    void bindLasting(std::string_view text);
    void bindNull();
    void bind(const std::vector<Value>& values);

    // Goes to the next row; false when there is none left.
    bool step();
    Record row() const { return Record(m_statement); }

private:
    void bindInteger(int64_t number);
    void check(int result) const;

    Database& m_database;
    sqlite3_stmt* m_statement;
    int m_bound = 0;
};

}  // namespace litesql
