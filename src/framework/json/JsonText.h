#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <string>
#include <vector>

namespace rizud::alt_json {

class Generator;

void writeTree(Generator& generator, yajl_val value);
// The value without any spaces.
std::string jsonText(yajl_val value);

// The integers of an array, which tables hold as a text. What is none is left out.
std::vector<int64_t> readIds(const std::string& json);
std::vector<int64_t> readIds(yajl_val array);
// The same for texts.
std::vector<std::string> readTexts(const std::string& json);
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
