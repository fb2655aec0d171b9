#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "litesql/Database.h"
#include "litesql/Errors.h"
#include "litesql/Expr.h"
#include "litesql/Persistent.h"
#include "litesql/Statement.h"

namespace litesql {

// What a query asks for, apart from the class of its records.
class Query {
public:
    Query(Database* database, const Table& table, Expr condition);

    void orderBy(const FieldType& column, const char* direction);

    std::optional<Statement> rows() const;
    int count() const;
    bool isExist() const;

    std::optional<int> limit;
    int offset = 0;

private:
    std::string select(const std::string& columns) const;
    std::optional<Statement> run(const std::string& sql, std::optional<int> limit) const;

    Database* m_database;
    const Table* m_table;
    Expr m_condition;
    std::string m_order;
};

// Gives the records of a query one by one.
template <class T>
class Cursor {
public:
    Cursor(Database* database, std::optional<Statement> rows)
        : m_database(database), m_rows(std::move(rows)) {}

    // The next record; nothing after the last one.
    std::optional<T> next() {
        if (!m_rows || !m_rows->step()) {
            return std::nullopt;
        }
        return std::optional<T>(std::in_place, m_database, m_rows->row());
    }

private:
    Database* m_database;
    std::optional<Statement> m_rows;
};

// The records of a table that meet a condition. Each question reads the table anew. Rows that no
// order tells apart come by their id.
template <class T>
class DataSource {
public:
    DataSource(Database* database, Expr condition)
        : m_database(database), m_query(database, T::table__, std::move(condition)) {}

    // Called again, these add the next sort keys.
    DataSource& orderBy(const FieldType& column) {
        m_query.orderBy(column, "");
        return *this;
    }
    DataSource& orderByDescending(const FieldType& column) {
        m_query.orderBy(column, " DESC");
        return *this;
    }
    DataSource& limit(int count) {
        m_query.limit = count;
        return *this;
    }
    DataSource& offset(int count) {
        m_query.offset = count;
        return *this;
    }

    std::vector<T> all() const {
        std::vector<T> records;
        if (auto rows = m_query.rows()) {
            while (rows->step()) {
                if (records.size() == kManyRecords) {
                    records.reserve(m_query.count());
                }
                records.emplace_back(m_database, rows->row());
            }
        }
        return records;
    }

    std::optional<T> first() const { return DataSource(*this).limit(1).cursor().next(); }

    // The first record, or a new one that is not stored yet.
    T firstOrNew() const {
        auto record = first();
        return record ? std::move(*record) : T(m_database);
    }

    // The first record; NotFound when there is none.
    T one() const {
        auto record = first();
        if (!record) {
            throw NotFound();
        }
        return std::move(*record);
    }

    Cursor<T> cursor() const { return {m_database, m_query.rows()}; }
    int count() const { return m_query.count(); }
    bool isExist() const { return m_query.isExist(); }

private:
    // From here on counting the rows costs less than moving the records each time they outgrow
    // their memory.
    static constexpr size_t kManyRecords = 512;

    Database* m_database;
    Query m_query;
};

// A database that is not open counts as one with empty tables.
template <class T>
DataSource<T> select(Database* database, Expr condition = {}) {
    return {database, std::move(condition)};
}

// The same in the open database that the table belongs to.
template <class T>
DataSource<T> select(Expr condition = {}) {
    return {T::Database::current.get(), std::move(condition)};
}

// Deletes the rows that meet a condition; an empty one deletes all.
template <class T>
void deleteFrom(const Expr& condition = {}) {
    openDatabase(T::Database::current.get()).delete_(T::table__, condition);
}

}  // namespace litesql
