#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "litesql/DateTime.h"

namespace litesql {

struct Table;

// Notes in the record around a field that its column was modified.
void markModified(void* field, const Table& table, size_t column);

// One column's value in a record. Assigning marks the column as modified; the marks lie in the
// record, which the field finds by its own place there. So a field takes no more room than its
// value, and none exists outside of a record: `auto` can't copy one, `.value()` can.
template <class T, class Record, size_t column>
class Field {
public:
    using Value = T;

    Field() : m_value() {}
    explicit Field(T value) : m_value(std::move(value)) {}

    Field& operator=(T value) {
        m_value = std::move(value);
        markModified(this, Record::table__, column);
        return *this;
    }
    Field& operator=(const Field& other) { return *this = other.m_value; }
    // From seconds.
    Field& operator=(int64_t time) requires std::same_as<T, DateTime> {
        return *this = DateTime(time);
    }

    operator const T&() const { return m_value; }
    const T& value() const { return m_value; }
    const T* operator->() const { return &m_value; }

    friend bool operator==(const Field& field,
                           std::string_view text) requires std::same_as<T, std::string> {
        return field.m_value == text;
    }

private:
    friend Record;
    Field(const Field&) = default;
    Field(Field&&) = default;

    T m_value;
};

}  // namespace litesql
