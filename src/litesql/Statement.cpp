/*
 * Wraps a prepared statement that is borrowed from the database and given back on destruction.
 * Values are bound from left to right, then step() runs the statement or fetches the next row,
 * which Record reads. The count of bound values only grows, so each Statement object is bound
 * once.
 */
#include "litesql/Statement.h"

#include <sqlite3.h>

#include <utility>

#include "litesql/Database.h"
#include "litesql/Errors.h"
#include "litesql/Transaction.h"

namespace litesql {

int Record::size() const {
    return sqlite3_data_count(m_statement);
}

int64_t Record::integer(int column) const {
    return sqlite3_column_int64(m_statement, column);
}

double Record::real(int column) const {
    return sqlite3_column_double(m_statement, column);
}

std::string Record::text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
    // The text must be fetched before its length, since fetching may convert the value and so
    // change its size. A NULL column gives the word "NULL".
    return text ? std::string(text, sqlite3_column_bytes(m_statement, column)) : "NULL";
}

Statement::Statement(Database& database, std::string_view sql)
    : m_database(database), m_statement(database.prepare(sql)) {}

Statement::Statement(Statement&& other) noexcept
    : m_database(other.m_database),
      m_statement(std::exchange(other.m_statement, nullptr)),
      m_bound(other.m_bound) {}

Statement::~Statement() {
    if (m_statement) {
        m_database.release(m_statement);
    }
}

void Statement::bindInteger(int64_t number) {
    // SQLite numbers parameters from 1, so the count is raised before its use.
    check(sqlite3_bind_int64(m_statement, ++m_bound, number));
}

void Statement::bind(double number) {
    check(sqlite3_bind_double(m_statement, ++m_bound, number));
}

void Statement::bind(std::string_view text) {
    // SQLITE_TRANSIENT lets SQLite copy the text at once, so a temporary will do.
    check(sqlite3_bind_text64(m_statement, ++m_bound, text.data(), text.size(), SQLITE_TRANSIENT,
                              SQLITE_UTF8));
}

void Statement::bindLasting(std::string_view text) {
    // SQLite keeps only the pointer: the text must stay alive and unchanged until the statement is
    // released.
    check(sqlite3_bind_text64(m_statement, ++m_bound, text.data(), text.size(), SQLITE_STATIC,
                              SQLITE_UTF8));
}

void Statement::bind(const std::vector<Value>& values) {
    for (const Value& value : values) {
        // The type held by the value picks the bind() overload.
        std::visit([this](const auto& held) { bind(held); }, value.get());
    }
}

void Statement::bindNull() {
    check(sqlite3_bind_null(m_statement, ++m_bound));
}

bool Statement::step() {
    // SQLite undoes a whole transaction when the disk gets full, and would then write each of the
    // rest for itself. So nothing is written any more until the transaction's guard goes.
    const bool isQuestion = sqlite3_column_count(m_statement) > 0;
    // Autocommit is on again only when SQLite has ended the transaction itself. Queries may still
    // run.
    if (!isQuestion && Transaction::isUnderWay(&m_database) &&
        sqlite3_get_autocommit(m_database.m_connection)) {
        throw SQLError("undone together with what was written before", Fault::Passing);
    }
    const int result = sqlite3_step(m_statement);
    // check() would take SQLITE_DONE for an error, so the normal end is kept from it.
    if (result != SQLITE_DONE) {
        check(result);
    }
    return result == SQLITE_ROW;
}

void Statement::check(int result) const {
    if (result != SQLITE_OK && result != SQLITE_ROW) {
        m_database.fail(result);
    }
}

}  // namespace litesql
