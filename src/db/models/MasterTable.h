#pragma once

#include <algorithm>
#include <optional>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "db/models/MasterCache.h"
#include "framework/core/Log.h"
#include "litesql/DataSource.h"

// A small master table that is asked for every character or quest of a list: it is read once, by
// the order of a key. What it hands out stays until the master databases are opened again.
template <class T, class Key>
class MasterTable final : MasterCache {
public:
    MasterTable(litesql::Field<Key> T::*key, const litesql::FieldType& column)
        : m_key(key), m_column(column) {}

    std::span<const T> all() {
        if (!m_rows && T::Database::current) {
            try {
                m_rows = litesql::select<T>().orderBy(m_column).all();
            } catch (const litesql::Except& error) {
                logMessage(LogLevel::Error, m_column.table, "%s", error.what());
            }
        }
        return m_rows ? std::span<const T>(*m_rows) : std::span<const T>();
    }

    std::span<const T> of(const Key& key) {
        const auto found = std::ranges::equal_range(
            all(), key, {}, [this](const T& row) -> const Key& { return row.*m_key; });
        return {found.begin(), found.end()};
    }

    // Null when there is none.
    const T* first(const Key& key) {
        const std::span<const T> rows = of(key);
        return rows.empty() ? nullptr : &rows.front();
    }

private:
    void empty() override { m_rows.reset(); }

    litesql::Field<Key> T::*m_key;
    litesql::FieldType m_column;
    std::optional<std::vector<T>> m_rows;
};

// A small table by the ids that the server gave to its rows.
template <class T>
auto& masterTable() {
    using Id = std::remove_cvref_t<decltype(std::declval<T>().serverId.value())>;
    static MasterTable<T, Id> table(&T::serverId, T::ServerId);
    return table;
}

// Its row with an id, for lists that ask for it again and again. Null for none.
template <class T>
const T* masterRow(int64_t serverId) {
    return masterTable<T>().first(serverId);
}
