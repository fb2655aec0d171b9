#pragma once

#include <yajl/yajl_tree.h>

#include <cstddef>

namespace rizud::alt_json {

// Reads typed values out of a JSON tree. Everything accepts null and answers the caller's default
// or null, so that lookups can be chained; nothing is converted from one type to another.
class ValueMediator {
public:
    static const char* asString(yajl_val value, const char* fallback);
    // A number's text exactly as it was written.
    static const char* asNumber(yajl_val value, const char* fallback);
    static long long asInteger(yajl_val value, long long fallback);
    // For ids beyond the signed range: a fraction is cut off, a minus wraps around.
    static unsigned long long asIntegerExt(yajl_val value, unsigned long long fallback);
    static double asDouble(yajl_val value, double fallback);
    static bool asBoolean(yajl_val value, bool fallback);
    static yajl_val asObject(yajl_val value);
    static yajl_val asArray(yajl_val value);

    // The member at a path of keys separated by "/".
    static yajl_val getValue(yajl_val object, const char* path);
    static yajl_val getValue(yajl_val array, int index);
    static size_t getLength(yajl_val array);

    // Members in the order of the text.
    static size_t getCount(yajl_val object);
    static const char** getKeys(yajl_val object);
    static yajl_val* getValues(yajl_val object);
};

}  // namespace rizud::alt_json
