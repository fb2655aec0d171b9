#pragma once

#include <algorithm>
#include <optional>
#include <ranges>
#include <span>
#include <vector>

#include "db/models/MasterCache.h"
#include "framework/core/Log.h"
#include "litesql/DataSource.h"

// Rows of a cached table by their key; those that share it in their stored order.
template <class T>
using KeyedRows = std::ranges::transform_view<std::span<const T* const>, const T& (*)(const T*)>;

// A small master table that is asked for every character or quest of a list: it is read once, with
// an index by one of its columns. What it hands out stays until the master databases are opened
// again.
template <class T, auto key>
class MasterTable final : MasterCache {
    using Key = typename std::remove_cvref_t<decltype(std::declval<T>().*key)>::Value;

public:
    // In the stored order.
    std::span<const T> all() {
        if (!m_rows && T::Database::current) {
            try {
                m_rows = litesql::select<T>().all();
                for (const T& row : *m_rows) {
                    m_index.push_back(&row);
                }
                std::ranges::stable_sort(m_index, {}, keyOf);
            } catch (const litesql::Except& error) {
                logMessage(LogLevel::Error, T::table__.name, "%s", error.what());
            }
        }
        return m_rows ? std::span<const T>(*m_rows) : std::span<const T>();
    }

    KeyedRows<T> allByKey() {
        all();
        return {m_index, rowAt};
    }

    KeyedRows<T> of(const Key& value) {
        all();
        return {std::ranges::equal_range(std::as_const(m_index), value, {}, keyOf), rowAt};
    }

    // Null when there is none.
    const T* first(const Key& value) {
        const auto rows = of(value);
        return rows.empty() ? nullptr : &rows.front();
    }

private:
    static const T& rowAt(const T* row) { return *row; }
    static const Key& keyOf(const T* row) { return row->*key; }

    void empty() override {
        m_rows.reset();
        m_index.clear();
    }

    std::optional<std::vector<T>> m_rows;
    std::vector<const T*> m_index;
};

// A small table by the ids that the server gave to its rows.
template <class T>
auto& masterTable() {
    static MasterTable<T, &T::serverId> table;
    return table;
}

// Its row with an id, for lists that ask for it again and again. Null for none.
template <class T>
const T* masterRow(int64_t serverId) {
    return masterTable<T>().first(serverId);
}
