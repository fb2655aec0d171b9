#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "litesql/DateTime.h"

namespace litesql {

template <class T, class Record, size_t column>
class Field;

// A value on its way into a statement. Unsigned 64-bit numbers are stored as the signed number of
// the same bits.
class Value {
public:
    // Not inline where it can be: a thousand sources would compile it, each for itself.
    Value(int64_t number);
    template <class Number>
    requires std::integral<Number> || std::is_enum_v<Number> Value(Number number)
        : Value(static_cast<int64_t>(number)) {}
    Value(double number);
    Value(DateTime time);
    Value(std::string text);
    Value(std::string_view text);
    Value(const char* text);
    Value(const Value&);
    Value(Value&&) noexcept;
    Value& operator=(const Value&);
    Value& operator=(Value&&) noexcept;
    ~Value();
    template <class T, class Record, size_t column>
    Value(const Field<T, Record, column>& field) : Value(field.value()) {}

    const std::variant<int64_t, double, std::string>& get() const { return m_value; }

private:
    std::variant<int64_t, double, std::string> m_value;
};

}  // namespace litesql
