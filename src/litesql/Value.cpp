/*
 * Holds every value in one of three forms, a signed 64-bit number, a double or a text, and each
 * constructor here leads its argument to one of them, a DateTime by its timeStamp().
 */
#include "litesql/Value.h"

namespace litesql {

Value::Value(int64_t number) : m_value(number) {}
Value::Value(double number) : m_value(number) {}
Value::Value(DateTime time) : Value(time.timeStamp()) {}
Value::Value(std::string text) : m_value(std::move(text)) {}
Value::Value(std::string_view text) : Value(std::string(text)) {}
// The pointer must not be null, as a std::string is built from it.
Value::Value(const char* text) : Value(std::string(text)) {}
Value::Value(const Value&) = default;
Value::Value(Value&&) noexcept = default;
Value& Value::operator=(const Value&) = default;
Value& Value::operator=(Value&&) noexcept = default;
Value::~Value() = default;

}  // namespace litesql
