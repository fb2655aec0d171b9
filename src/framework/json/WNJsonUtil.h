#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>
#include <string>
#include <variant>
#include <vector>

namespace lussetApp::util::WNJsonUtil {

// A JSON value that owns all that it is made of.
class WNJsonValue {
public:
    using Object = std::map<std::string, WNJsonValue>;
    using Array = std::vector<WNJsonValue>;

    void initValue() { m_value = Unset(); }
    void setString(std::string value) { m_value = std::move(value); }
    void setInteger(int64_t value) { m_value = value; }
    void setDouble(double value) { m_value = value; }
    void setBoolean(bool value) { m_value = value; }
    void setNull() { m_value = nullptr; }
    void setObject(Object value) { m_value = std::move(value); }
    void setArray(Array value) { m_value = std::move(value); }

    bool isString() const { return is<std::string>(); }
    bool isInteger() const { return is<int64_t>(); }
    bool isDouble() const { return is<double>(); }
    bool isBoolean() const { return is<bool>(); }
    bool isNull() const { return is<std::nullptr_t>(); }
    bool isObject() const { return is<Object>(); }
    bool isArray() const { return is<Array>(); }

    // What is of another type counts as empty, 0 or false.
    const std::string& getString() const { return get<std::string>(); }
    int64_t getInteger() const { return get<int64_t>(); }
    double getDouble() const { return get<double>(); }
    bool getBoolean() const { return get<bool>(); }
    const Object& getObject() const { return get<Object>(); }
    const Array& getArray() const { return get<Array>(); }

    // The text of an object or array, without values that were never set. Members stand in the
    // order of their keys. Empty for anything else.
    std::string serialize() const;

private:
    struct Unset {};

    template <class Type>
    bool is() const {
        return std::holds_alternative<Type>(m_value);
    }
    template <class Type>
    const Type& get() const {
        static const Type empty{};
        const Type* const value = std::get_if<Type>(&m_value);
        return value ? *value : empty;
    }

    std::variant<Unset, std::string, int64_t, double, bool, std::nullptr_t, Object, Array> m_value;
};

// False, with the value unset, for a text whose root is not an object.
bool jsonToWNJsonValue(WNJsonValue& value, const char* text);
// The same for an object or array that was read already.
bool yajlToWNJsonValue(WNJsonValue& value, yajl_val source);

}  // namespace lussetApp::util::WNJsonUtil
