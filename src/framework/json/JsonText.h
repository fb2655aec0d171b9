#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <initializer_list>
#include <string>
#include <vector>

#include "framework/json/Generator.h"

namespace rizud::alt_json {

void writeTree(Generator& generator, yajl_val value);
// The value without any spaces.
std::string jsonText(yajl_val value);

// A member of an object to write: a single value, or JSON text that goes in as it is.
struct JsonMember {
    JsonMember(const char* name, const Scalar& value);
    static JsonMember json(const char* name, const std::string& text);

    std::string text;

private:
    JsonMember() = default;
};
std::string jsonObject(std::initializer_list<JsonMember> members);
std::string jsonObject(const std::vector<JsonMember>& members);
// Of elements that are JSON texts themselves.
std::string jsonArray(const std::vector<std::string>& elements);

// The integers of an array, which tables hold as a text. What is none is left out.
std::vector<int64_t> readIds(const std::string& json);
std::vector<int64_t> readIds(yajl_val array);
// The same for texts.
std::vector<std::string> readTexts(const std::string& json);
std::vector<std::string> readTexts(yajl_val array);
template <class Ids>
std::string writeIds(const Ids& ids) {
    std::string json = "[";
    for (const auto id : ids) {
        json += json.size() > 1 ? "," : "";
        json += std::to_string(id);
    }
    return json + "]";
}

}  // namespace rizud::alt_json
