#pragma once

#include <yajl/yajl_tree.h>

namespace rizud::alt_json {

// Owns the tree of one JSON text; every value, key and string reached from the root lives as long.
class Parser {
public:
    Parser() = default;
    Parser(const Parser&) = delete;
    Parser& operator=(const Parser&) = delete;
    ~Parser();

    // 0 when read; 1 for a null text, which changes nothing; 2 when the text is not one JSON value.
    int parse(const char* text);

    yajl_val root = nullptr;
};

}  // namespace rizud::alt_json
