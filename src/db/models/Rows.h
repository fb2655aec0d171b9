#pragma once

#include <map>
#include <optional>
#include <source_location>
#include <type_traits>
#include <vector>

#include "db/user/KorvelDatabase.h"
#include "framework/core/Log.h"
#include "litesql/DataSource.h"

// The rows of a table that meet a condition. What can't be read of the player's data is no answer:
// the fault reaches the caller. Screens ask the master data all the time, and nobody could do
// anything about those: their fault is logged under the asking function and reads as "no such
// rows".
template <class T>
class Rows {
public:
    Rows(litesql::Expr condition, const std::source_location& asker)
        : m_rows(litesql::select<T>(std::move(condition))), m_asker(asker) {}

    // Called again, these add the next sort keys; the last one is always the row's number.
    Rows& orderBy(const litesql::FieldType& column) {
        m_rows.orderBy(column);
        return *this;
    }
    Rows& orderByDescending(const litesql::FieldType& column) {
        m_rows.orderByDescending(column);
        return *this;
    }
    Rows& limit(int count) {
        m_rows.limit(count);
        return *this;
    }

    std::vector<T> all() const {
        return answer([this] { return m_rows.all(); });
    }
    std::optional<T> first() const {
        return answer([this] { return m_rows.first(); });
    }
    bool isExist() const {
        return answer([this] { return m_rows.isExist(); });
    }
    int count() const {
        return answer([this] { return m_rows.count(); });
    }

    // One column of all rows.
    template <class Value, class Record, size_t place>
    std::vector<Value> all(litesql::Field<Value, Record, place> Record::*column) const {
        std::vector<Value> values;
        for (const T& row : all()) {
            values.push_back(row.*column);
        }
        return values;
    }
    // One column of the first row.
    template <class Value, class Record, size_t place>
    Value first(litesql::Field<Value, Record, place> Record::*column,
                std::type_identity_t<Value> missing) const {
        const std::optional<T> row = first();
        return row ? (*row.*column).value() : missing;
    }

private:
    template <class Question>
    std::invoke_result_t<Question> answer(const Question& question) const {
        try {
            return question();
        } catch (const litesql::Except& error) {
            if constexpr (std::is_same_v<typename T::Database, korveldb::KorvelDatabase>) {
                throw;
            }
            logMessage(LogLevel::Error, m_asker.function_name(), "%s", error.what());
            return {};
        }
    }

    litesql::DataSource<T> m_rows;
    std::source_location m_asker;
};

// All rows without a condition.
template <class T>
Rows<T> findRows(litesql::Expr condition = {},
                 const std::source_location& asker = std::source_location::current()) {
    return {std::move(condition), asker};
}

// A row for each id, as often and in the order in which they are given; unknown ones are left out.
template <class T>
std::vector<T> findRowsInOrder(auto key, const std::vector<int64_t>& ids) {
    std::map<int64_t, T> rows;
    for (const T& row : findRows<T>(litesql::columnOf(key).in(ids)).all()) {
        rows.emplace(row.*key, row);
    }
    std::vector<T> ordered;
    for (const int64_t id : ids) {
        if (const auto row = rows.find(id); row != rows.end()) {
            ordered.push_back(row->second);
        }
    }
    return ordered;
}
