#include "framework/json/ValueMediator.h"

#include <cstdlib>
#include <string_view>

namespace rizud::alt_json {

namespace {

yajl_val findMember(yajl_val object, std::string_view key) {
    if (YAJL_IS_OBJECT(object)) {
        for (size_t i = 0; i < object->u.object.len; ++i) {
            if (object->u.object.keys[i] == key) {
                return object->u.object.values[i];
            }
        }
    }
    return nullptr;
}

}  // namespace

const char* ValueMediator::asString(yajl_val value, const char* fallback) {
    return YAJL_IS_STRING(value) ? YAJL_GET_STRING(value) : fallback;
}

const char* ValueMediator::asNumber(yajl_val value, const char* fallback) {
    return YAJL_IS_NUMBER(value) ? YAJL_GET_NUMBER(value) : fallback;
}

long long ValueMediator::asInteger(yajl_val value, long long fallback) {
    return YAJL_IS_INTEGER(value) ? YAJL_GET_INTEGER(value) : fallback;
}

unsigned long long ValueMediator::asIntegerExt(yajl_val value, unsigned long long fallback) {
    return YAJL_IS_NUMBER(value) ? std::strtoull(YAJL_GET_NUMBER(value), nullptr, 10) : fallback;
}

double ValueMediator::asDouble(yajl_val value, double fallback) {
    return YAJL_IS_DOUBLE(value) ? YAJL_GET_DOUBLE(value) : fallback;
}

bool ValueMediator::asBoolean(yajl_val value, bool fallback) {
    return YAJL_IS_TRUE(value) || (!YAJL_IS_FALSE(value) && fallback);
}

yajl_val ValueMediator::asObject(yajl_val value) {
    return YAJL_IS_OBJECT(value) ? value : nullptr;
}

yajl_val ValueMediator::asArray(yajl_val value) {
    return YAJL_IS_ARRAY(value) ? value : nullptr;
}

yajl_val ValueMediator::getValue(yajl_val object, const char* path) {
    if (!path) {
        return nullptr;
    }
    std::string_view rest = path;
    rest.remove_prefix(rest.starts_with('/'));
    rest.remove_suffix(rest.ends_with('/'));
    for (yajl_val value = object;;) {
        const size_t end = rest.find('/');
        value = findMember(value, rest.substr(0, end));
        if (!value || end == std::string_view::npos) {
            return value;
        }
        rest.remove_prefix(end + 1);
    }
}

yajl_val ValueMediator::getValue(yajl_val array, int index) {
    return index >= 0 && static_cast<size_t>(index) < getLength(array)
               ? array->u.array.values[index]
               : nullptr;
}

size_t ValueMediator::getLength(yajl_val array) {
    return YAJL_IS_ARRAY(array) ? array->u.array.len : 0;
}

size_t ValueMediator::getCount(yajl_val object) {
    return YAJL_IS_OBJECT(object) ? object->u.object.len : 0;
}

const char** ValueMediator::getKeys(yajl_val object) {
    return YAJL_IS_OBJECT(object) ? object->u.object.keys : nullptr;
}

yajl_val* ValueMediator::getValues(yajl_val object) {
    return YAJL_IS_OBJECT(object) ? object->u.object.values : nullptr;
}

}  // namespace rizud::alt_json
