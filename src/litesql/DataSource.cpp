/*
 * Turns a table, a condition and an order into SQL, then prepares the statement and binds its
 * values.
 */
#include "litesql/DataSource.h"

namespace litesql {

// These placeholders come last, so run() binds their values after the condition's.
static constexpr const char* kLimit = " LIMIT ? OFFSET ?";

Query::Query(Database* database, const Table& table, Expr condition)
    : m_database(database), m_table(&table), m_condition(std::move(condition)) {}

void Query::orderBy(const FieldType& column, const char* direction) {
    // The comma at the end leads on to the next key or to the id_ that rows() appends.
    m_order += column.fullName() + direction + ",";
}

std::optional<Statement> Query::rows() const {
    return run(select(m_table->columnNames) + " ORDER BY " + m_order + "id_" + kLimit, limit);
}

int Query::count() const {
    // The limit belongs inside: with 100 matches and a limit of 10 this counts 10.
    auto rows = run("SELECT count(*) FROM (" + select("id_") + kLimit + ")", limit);
    return rows && rows->step() ? static_cast<int>(rows->row().integer(0)) : 0;
}

bool Query::isExist() const {
    auto rows = run(select("id_") + kLimit, 1);
    return rows && rows->step();
}

std::string Query::select(const std::string& columns) const {
    return "SELECT " + columns + " FROM " + m_table->name +
           (m_condition.isEmpty() ? "" : " WHERE " + m_condition.sql());
}

std::optional<Statement> Query::run(const std::string& sql, std::optional<int> limit) const {
    if (!m_database) {
        return std::nullopt;
    }
    std::optional<Statement> statement(std::in_place, *m_database, sql);
    statement->bind(m_condition.values());
    // SQLite takes a negative limit as none.
    statement->bind(limit.value_or(-1));
    statement->bind(offset);
    return statement;
}

}  // namespace litesql
