#pragma once

#include <concepts>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>
#include <utility>

#include "litesql/DateTime.h"

namespace litesql {

class Record;
class Statement;

// What all fields of a record share: whether the value is still to be written, and the ways between
// the value and its column.
class AnyField {
public:
    bool isModified() const { return m_isModified; }
    void setModified(bool isModified) { m_isModified = isModified; }

    // Takes over the value and the mark of a field of the same type.
    virtual void copy(const AnyField& other) = 0;
    virtual void read(const Record& record, int column) = 0;
    virtual void bind(Statement& statement) const = 0;
    virtual void print(std::ostream& out) const = 0;

protected:
    AnyField() = default;
    AnyField(const AnyField&) = default;
    ~AnyField() = default;

private:
    bool m_isModified = true;
};

// One column's value in a record. Assigning marks it as modified.
template <class T>
class Field final : public AnyField {
public:
    Field() : m_value() {}
    Field(T value) : m_value(std::move(value)) {}
    Field(const Field&) = default;
    Field(Field&&) = default;

    Field& operator=(T value) {
        m_value = std::move(value);
        setModified(true);
        return *this;
    }
    Field& operator=(const Field& other) { return *this = other.m_value; }

    operator const T&() const { return m_value; }
    const T& value() const { return m_value; }
    const T* operator->() const { return &m_value; }

    friend bool operator==(const Field& field,
                           std::string_view text) requires std::same_as<T, std::string> {
        return field.m_value == text;
    }

    void copy(const AnyField& other) override;
    void read(const Record& record, int column) override;
    void bind(Statement& statement) const override;
    void print(std::ostream& out) const override;

private:
    T m_value;
};

extern template class Field<bool>;
extern template class Field<int32_t>;
extern template class Field<int64_t>;
extern template class Field<uint64_t>;
extern template class Field<double>;
extern template class Field<std::string>;
extern template class Field<DateTime>;

}  // namespace litesql
