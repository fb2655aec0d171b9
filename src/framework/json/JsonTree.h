#pragma once

#include <yajl/yajl_tree.h>

#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

// A parsed JSON text that lives as long as anybody has a copy. It stands wherever a yajl_val is
// wanted; that is null when the text was no JSON.
class JsonTree {
public:
    JsonTree() = default;
    explicit JsonTree(const std::string& text);

    operator yajl_val() const { return m_root.get(); }
    yajl_val operator->() const { return m_root.get(); }

private:
    std::shared_ptr<yajl_val_s> m_root;
};

// The elements of an array, and the members of an object in the order of the text; none of anything
// else.
std::span<const yajl_val> arrayItems(yajl_val value);
std::vector<std::pair<const char*, yajl_val>> objectMembers(yajl_val value);
