#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

#include "litesql/DateTime.h"

namespace litesql {

template <class T, class Record, size_t column>
class Field;

// A value on its way into a statement. Unsigned 64-bit numbers are stored as the signed number of
// the same bits.
class Value {
public:
    Value(std::integral auto number) : m_value(static_cast<int64_t>(number)) {}
    Value(double number) : m_value(number) {}
    Value(DateTime time) : m_value(time.timeStamp()) {}
    Value(std::string text) : m_value(std::move(text)) {}
    Value(std::string_view text) : m_value(std::string(text)) {}
    Value(const char* text) : m_value(std::string(text)) {}
    template <class T, class Record, size_t column>
    Value(const Field<T, Record, column>& field) : Value(field.value()) {}

    const std::variant<int64_t, double, std::string>& get() const { return m_value; }

private:
    std::variant<int64_t, double, std::string> m_value;
};

}  // namespace litesql
