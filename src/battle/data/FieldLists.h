#pragma once

#include <yajl/yajl_tree.h>

#include <string>
#include <vector>

#include "battle/data/Arguments.h"
#include "data/FieldLists.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ValueMediator.h"

// A record of the battle names its fields once, in the order in which saves hold them:
//
//     template <class Self, class Field>
//     static void fields(Self& self, Field&& field) {
//         field(self.type, "type");
//         field(self.uses);  // only saved
//     }
//
// Reading it from the server's JSON follows from that, and so do packing and unpacking (Packing.h).
// listFields() names fields that are only saved.
// A key that is missing leaves its field as it is; a value of a wrong type gives 0, or what stands
// behind the key. A key may be a path ("scroll/repeat"). Arguments take the whole object. A record
// that needs more than its list has a read(yajl_val), which calls readFields().
namespace Quest {

// For keys whose 0 says nothing: a form, which begins as a copy of its character, keeps its value.
struct IgnoresZero {};

template <IsRecord Record>
void readFields(Record& record, yajl_val object);

// Each answers whether the value was of the right type.
template <class Value>
requires std::is_arithmetic_v<Value> || std::is_enum_v<Value>
bool readValue(Value& value, yajl_val json) {
    using rizud::alt_json::ValueMediator;
    if constexpr (std::is_same_v<Value, bool>) {
        value = YAJL_IS_TRUE(json);
        return YAJL_IS_TRUE(json) || YAJL_IS_FALSE(json);
    } else if constexpr (std::is_floating_point_v<Value>) {
        value = static_cast<Value>(ValueMediator::asDouble(json, 0));
        return YAJL_IS_DOUBLE(json);
    } else if constexpr (std::is_same_v<Value, uint64_t>) {
        value = ValueMediator::asIntegerExt(json, 0);
        return YAJL_IS_NUMBER(json);
    } else {
        value = static_cast<Value>(ValueMediator::asInteger(json, 0));
        return YAJL_IS_INTEGER(json);
    }
}

inline bool readValue(std::string& value, yajl_val json) {
    value = rizud::alt_json::ValueMediator::asString(json, "");
    return YAJL_IS_STRING(json);
}

inline bool readValue(Arguments& value, yajl_val json) {
    value = {};
    value.read(json);
    return YAJL_IS_OBJECT(json);
}

template <IsRecord Record>
bool readValue(Record& record, yajl_val json) {
    if constexpr (requires { record.read(json); }) {
        record.read(json);
    } else {
        readFields(record, json);
    }
    return YAJL_IS_OBJECT(json);
}

// Elements of a wrong type keep their place, as a fresh value.
template <class Value>
bool readValue(std::vector<Value>& list, yajl_val json) {
    list.clear();
    for (const yajl_val element : arrayItems(json)) {
        readValue(list.emplace_back(), element);
    }
    return YAJL_IS_ARRAY(json);
}

// What readFields() hands to a record's list.
class FieldReader {
public:
    explicit FieldReader(yajl_val object) : m_object(object) {}

    void operator()(Arguments& arguments) const { arguments.read(m_object); }
    template <class Value>
    void operator()(Value&) const {}

    template <class Value>
    void operator()(Value& value, const char* key) const {
        (*this)(value, key, Value());
    }
    template <class Value>
    void operator()(Value& value, const char* key,
                    const std::type_identity_t<Value>& fallback) const {
        const yajl_val json = rizud::alt_json::ValueMediator::getValue(m_object, key);
        if (json && !readValue(value, json)) {
            value = fallback;
        }
    }
    template <class Value>
    void operator()(Value& value, const char* key, IgnoresZero) const {
        Value read{};
        (*this)(read, key);
        value = read == Value{} ? value : read;
    }

private:
    yajl_val m_object;
};

template <IsRecord Record>
void readFields(Record& record, yajl_val object) {
    Record::fields(record, FieldReader(object));
}

}  // namespace Quest
