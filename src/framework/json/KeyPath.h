#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace lussetBase::Data {

// One step into a JSON value: a member's name, or an element's index.
struct KeyStep {
    std::string name;
    int index = -1;

    bool isIndex() const { return index >= 0; }
};

// The steps of a path like "a.b[2].c"; none when it is malformed.
std::vector<KeyStep> split_keypath(std::string_view path);

}  // namespace lussetBase::Data
